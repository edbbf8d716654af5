// Checks the word lists with which the game is played. Everyday words must be in them. Names, abbreviations
// and common mistakes must not. All words are spelled as on tiles, so most languages have no accents.
#include <gmock/gmock.h>

#include "base/files.h"
#include "base/json.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "rules/board/spelling.h"
#include "rules/words/dawg.h"

namespace Lexaro {

namespace {

// One row of the table below: a language with words that its list must have and words that it must
// not have. Both are long strings with a space between words. The compiler joins the string
// literals of a row without adding anything, so each literal has to end with a space. Otherwise
// its last word and the first word of the next literal would become one word that no list has.
struct Language {
    GameLocale locale;
    // The words are spelled as the tiles show them. So German has "strasse" and "gross" with "ss",
    // French has "fenetre" and Spanish has "raton" without accents, while the letters "ü", "ñ",
    // "ç" and "ı" stay, as they are letters of their own in the game.
    const char* everyday;
    // Names of people and places, abbreviations, frequent misspellings such as "recieve", wrongly
    // regular forms such as "goed" or "gegangt", and words of other languages. A name that is also
    // an ordinary word doesn't belong here. The test of words that are spelt like names has
    // examples of those.
    const char* refused;
};

// Two tests go through this table. The first uses the words, the second uses just the locale to
// compare the full list of a language with its shorter lists. So a new row needs at least 500
// everyday words and 200 refused ones, and also lists of common and familiar words. American
// English stands for English here, and the other two kinds have tests of their own further down.
const Language Languages[] = {
    {GameLocale::English_US,
        "house flat room kitchen bath cellar roof garden door window wall floor stairs hall balcony garage "
        "fence gate key lock table chair sofa bed shelf lamp mirror carpet curtain pillow blanket clock "
        "picture vase candle oven fridge shower sink tap pot pan plate cup glass fork knife spoon bowl "
        "bottle box basket bucket broom soap towel brush comb bag tray bread butter cheese ham egg eggs "
        "milk yogurt cream honey jam sugar salt pepper vinegar oil mustard flour cake pie apple pear "
        "banana cherry grape orange lemon plum strawberry melon mango kiwi nut almond date fig peach berry "
        "lime coconut potato tomato cucumber salad onion garlic carrot cabbage spinach mushroom bean pea "
        "lentil pumpkin corn rice noodle soup leek beet meat chicken duck beef pork fish salmon trout "
        "pizza cookie candy chocolate tea coffee cocoa juice water beer wine cider breakfast lunch dinner "
        "supper hunger thirst eat drink cook bake fry boil cut stir taste bite chew swallow feed serve dog "
        "cat mouse horse cow donkey sheep goat rabbit fox wolf bear deer monkey lion tiger elephant "
        "giraffe zebra camel bird eagle owl crow sparrow robin stork swan hen rooster bee wasp fly beetle "
        "spider ant worm snail frog toad tree branch leaf root flower rose tulip grass meadow forest field "
        "mountain hill valley river lake sea island beach sand stone rock cave sun moon star sky cloud "
        "rain snow wind storm fog lightning thunder ice heat cold frost hail spring summer autumn winter "
        "day night morning evening noon hour minute second year month week today yesterday tomorrow always "
        "never man woman child children boy girl baby father mother parent brother sister son daughter "
        "uncle aunt nephew niece cousin grandma friend neighbor boss teacher doctor baker farmer painter "
        "singer judge pilot king queen prince knight soldier nurse thief guest head hair face eye ear nose "
        "mouth lip tooth teeth tongue neck shoulder arm hand finger thumb belly back chest leg knee foot "
        "feet toe skin heart blood bone shirt pants skirt dress jacket coat hat scarf glove sock shoe car "
        "bus train bike plane ship boat taxi street bridge station port city town village country road "
        "traffic ticket map school class book pen paper letter card newspaper read write count learn teach "
        "ask answer think know spell draw paint work office money bank price shop buy sell pay cheap rent "
        "tax deal job firm coin cash bill save game play ball doll dice sport run jump throw catch swim "
        "dance sing laugh cry sleep dream walk climb ride go come see hear feel say talk make give take "
        "bring find search love hate want can must went came am is are was were have has had did done saw "
        "seen gave took got said told knew thought found big small long short high low wide narrow thick "
        "thin old young new good bad pretty ugly warm hot cool red blue green yellow black white brown "
        "gray pink purple light dark loud quiet fast slow strong weak heavy tired one two three four five "
        "six seven eight nine ten eleven twelve twenty hundred and or but not very also you he she it we "
        "they my your his her our who what where when why how here there with blog internet radio film "
        "photo music piano guitar violin drum flute team party gift hotel yoga judo pub quiz emoji "
        "kettle toaster sandwich napkin umbrella backpack suitcase wallet keyboard printer laptop charger "
        "battery headphones sneakers sweater pajamas zipper button thread needle scissors hammer "
        "screwdriver ladder shovel wheelbarrow mower fountain playground slide seesaw kindergarten "
        "homework eraser pencil ruler sharpener notebook calendar birthday balloon fireworks parade "
        "concert theater museum library pharmacy dentist hospital ambulance bandage fever cough sneeze "
        "headache allergy vaccine recipe sidewalk elevator trash pancake waffle bagel burrito zucchini "
        "eggplant cupcake ",
        "london madrid lisbon vienna moscow athens dublin oslo helsinki tokyo seoul beijing delhi mumbai "
        "sydney toronto chicago houston philadelphia detroit denver miami atlanta liverpool manchester "
        "glasgow edinburgh cardiff birmingham leeds cambridge brighton england scotland ireland france "
        "germany italy portugal poland greece norway sweden denmark finland iceland hungary romania "
        "bulgaria croatia mexico argentina colombia egypt kenya nigeria africa asia europe america "
        "australia india pakistan vietnam thailand indonesia michael william richard thomas charles daniel "
        "matthew anthony andrew joshua brian george edward ronald mary patricia jennifer elizabeth susan "
        "jessica sarah karen margaret emily amanda melissa deborah stephanie rebecca helen johnson "
        "williams wilson anderson shakespeare churchill lincoln washington mozart beethoven picasso darwin "
        "monday tuesday wednesday thursday friday saturday sunday january february july september october "
        "november december christmas florida california goed eated childs runned buyed teached thinked "
        "maked speaked bringed writed readed drinked sleeped swimmed taked gived knowed recieve seperate "
        "definately untill tommorow becuase beleive freind adress wierd goverment neccessary occured "
        "truely arguement grammer speach etc usa mrs dr vs und der ist avec vous perro gatto chennai "
        "kolkata karachi lagos nairobi khartoum baghdad tehran kabul damascus beirut jerusalem istanbul "
        "ankara zurich brussels amsterdam rotterdam copenhagen stockholm reykjavik tallinn vilnius kiev "
        "minsk sofia bucharest budapest zagreb belgrade nottingham southampton plymouth "
        "kevin brenda gareth nigel fiona siobhan declan imogen tristan rupert harriet beatrice penelope "
        "sebastian dominic nathaniel theodore priscilla rosalind gwendolyn obama biden lennon mccartney "
        "reagan kennedy swansea norwich sheffield portsmouth cincinnati sacramento milwaukee minneapolis "
        "albuquerque vancouver montreal ottawa melbourne brisbane switzerland austria belgium netherlands "
        "ukraine slovakia estonia latvia lithuania peru venezuela malaysia cambodia "},
    {GameLocale::German,
        "haus häuser wohnung zimmer küche bad keller dach garten tür fenster wand boden treppe flur "
        "balkon terrasse garage zaun tor schlüssel tisch stuhl stühle sofa bett schrank regal lampe "
        "spiegel teppich vorhang kissen decke uhr wecker bild vase kerze heizung ofen herd kühlschrank "
        "topf pfanne teller tasse glas gläser becher gabel messer löffel schüssel kanne flasche dose "
        "deckel brett sieb eimer brot butter käse wurst schinken ei eier milch joghurt quark sahne honig "
        "marmelade müsli zucker salz pfeffer essig öl senf apfel äpfel birne banane kirsche traube "
        "orange zitrone pflaume erdbeere himbeere melone ananas mango kiwi nuss nüsse mandel dattel feige "
        "kartoffel tomate gurke salat zwiebel knoblauch karotte möhre kohl spinat pilz pilze bohne erbse "
        "linse kürbis paprika mais reis nudel nudeln suppe fleisch huhn ente gans rind schwein fisch "
        "lachs forelle pizza kuchen torte keks eis schokolade bonbon tee kaffee kakao saft wasser bier "
        "wein sekt schnaps limonade frühstück mittagessen abendessen hunger durst lecker satt kochen "
        "backen braten essen trinken schneiden rühren hund katze maus mäuse pferd kuh esel schaf ziege "
        "hase igel fuchs wolf bär reh hirsch elch affe löwe tiger vogel vögel adler eule rabe spatz "
        "meise amsel storch schwan hahn biene wespe fliege mücke käfer spinne ameise wurm schnecke "
        "frosch baum bäume ast blatt wurzel blume rose tulpe gras wiese wald feld acker berg hügel tal "
        "fluss bach see meer insel strand sand stein fels höhle sonne mond stern himmel wolke regen "
        "schnee wind sturm nebel blitz donner frost hitze kälte frühling sommer herbst winter januar "
        "märz april mai juni juli august september oktober montag dienstag mittwoch donnerstag freitag "
        "samstag sonntag woche tag nacht morgen abend mittag stunde minute sekunde jahr monat heute "
        "gestern immer nie oft bald jetzt dann früher später mann frau kind kinder junge mädchen baby "
        "vater mutter eltern bruder schwester sohn tochter oma opa onkel tante neffe nichte freund "
        "freundin nachbar gast chef lehrer arzt ärztin koch bäcker bauer maler sänger richter pilot abt "
        "könig königin prinz ritter kopf haar haare gesicht auge ohr nase mund lippe zahn zähne zunge "
        "hals schulter arm hand hände finger daumen bauch rücken bein knie fuss zehe haut herz blut "
        "knochen hemd hose rock kleid jacke mantel mütze hut schal handschuh socke schuh stiefel auto bus "
        "bahn zug rad fahrrad schiff boot flugzeug taxi strasse brücke ampel kreuzung bahnhof flughafen "
        "hafen stadt dorf land schule klasse heft buch bücher stift papier tafel tinte brief post karte "
        "zeitung lesen schreiben rechnen lernen lehren fragen antworten arbeit büro firma geld bank preis "
        "markt laden kasse kaufen verkaufen zahlen sparen billig teuer kosten miete steuer vertrag spiel "
        "spielen ball puppe würfel sport laufen rennen springen werfen fangen schwimmen tanzen singen "
        "lachen weinen schlafen träumen gehen kommen sehen hören fühlen denken wissen sagen reden "
        "machen tun geben nehmen bringen holen finden suchen lieben hassen bin bist ist sind war waren "
        "habe hast hat haben hatte ging kam sah gab nahm fand lief schlief ass gross klein lang kurz hoch "
        "tief breit schmal dick dünn alt jung neu gut schlecht schön hässlich warm kalt heiss rot blau "
        "grün gelb schwarz weiss braun grau rosa lila bunt hell dunkel laut leise schnell langsam stark "
        "schwach müde eins zwei drei vier fünf sechs sieben acht neun zehn elf zwölf hundert tausend "
        "und oder aber auch nicht nur sehr ich du er sie es wir ihr mein dein sein unser euer wer was wo "
        "wie wann warum hier dort in an auf aus bei mit von zu vor nach unter über neben zwischen durch "
        "für gegen ohne um bis ja nein danke bitte hallo tschüss servus moin bio chili iglu ah as app "
        "kap blog internet handy radio film "
        "sonnenblume sonnenblumen zahnbürste hausaufgabe geheimakte hausschuhe bratkartoffel pink pfui "
        "igitt tja nix rauf münster apfelsaft gepard reiher sense hörbuch regenschirme winterjacken "
        "fahrradhelm einkaufsliste spülmittel kopfhörern currywürste bushaltestelle hellgrüne gepostet "
        "sporthose küchentuch herbstferien bauklotz rausfinden abzufahren kahn ",
        "peter paul anna otto fritz sabine hans klaus jürgen monika ursula petra karin heike andrea "
        "stefan thomas michael martin andreas wolfgang helmut gerhard dieter manfred uwe jens sven kathrin "
        "susanne christine helga ingrid renate brigitte gisela erika günter heinz karl lukas felix jonas "
        "finn emma mia hannah lena lea sophie laura julia lisa sarah nina jan tim tom kevin dennis schmidt "
        "meier goethe mozart beethoven bismarck hitler merkel adenauer einstein luther berlin hamburg "
        "münchen köln frankfurt stuttgart düsseldorf leipzig dresden hannover nürnberg bremen bochum "
        "wuppertal bonn mannheim augsburg wien graz salzburg innsbruck zürich basel genf thüringen "
        "tirol kärnten steiermark saarland brandenburg rhein donau elbe weser mosel isar deutschland "
        "österreich schweiz frankreich spanien italien portugal england schottland irland russland "
        "griechenland norwegen dänemark finnland island rumänien bulgarien kroatien serbien albanien "
        "china japan indien korea vietnam thailand kanada mexiko brasilien argentinien chile peru "
        "kolumbien kuba ägypten marokko tunesien kenia afrika asien amerika europa australien paris "
        "london rom madrid lissabon moskau prag warschau budapest athen oslo tokio usw bzw usa etc abk dpi "
        "inkl evtl fahrad nehmlich vieleicht standart wiederspruch rythmus maschiene geschein gegangt "
        "gekommt gebringt the with house you ludwig friedrich wilhelm siegfried gertrud hildegard elfriede "
        "ingeborg waltraud annette cornelia claudia bettina silke anja katja tanja sonja svenja carsten "
        "torsten thorsten jörg rainer volker norbert hubert herbert kurt walter bernd ralf dirk oliver "
        "niklas leon "
        "aldi edeka neckermann passau augsburgs sylt kopenhagen pakistan schröder motore nutella "
        "annemarie landschäfte freundschafte landmanne "},
    {GameLocale::French,
        "maison appartement chambre cuisine salon bain cave toit jardin porte fenetre mur sol escalier "
        "couloir balcon terrasse garage clef cle table chaise fauteuil lit armoire lampe miroir tapis "
        "rideau coussin couverture horloge reveil tableau vase bougie four frigo evier casserole poele "
        "assiette tasse verre verres fourchette couteau cuillere bol bouteille boite panier seau balai "
        "savon serviette brosse pain beurre fromage jambon oeuf oeufs lait yaourt creme miel confiture "
        "sucre sel poivre vinaigre huile moutarde farine pomme poire banane cerise raisin orange citron "
        "prune fraise framboise melon ananas mangue kiwi noix amande datte figue peche abricot patate "
        "tomate concombre salade oignon ail carotte chou epinard champignon haricot pois courge poivron "
        "mais riz pate pates soupe viande poulet canard oie boeuf porc poisson saumon truite pizza gateau "
        "tarte biscuit glace chocolat bonbon the cafe cacao jus eau biere vin cidre limonade dejeuner "
        "diner gouter faim soif manger boire couper cuire melanger crepe baguette croissant kebab tofu "
        "resto chien chat souris cheval chevaux vache ane mouton chevre lapin renard loup ours cerf singe "
        "lion tigre elephant girafe zebre oiseau aigle hibou corbeau moineau merle cigogne cygne poule coq "
        "abeille guepe mouche moustique araignee fourmi ver escargot grenouille arbre branche feuille "
        "racine fleur rose tulipe herbe pre foret bois champ montagne colline vallee riviere lac mer ile "
        "plage sable pierre rocher grotte soleil lune etoile ciel nuage pluie neige vent orage brume "
        "eclair tonnerre gel chaleur froid printemps ete automne hiver janvier fevrier mars avril mai juin "
        "juillet aout septembre lundi mardi mercredi jeudi vendredi samedi dimanche jour nuit matin soir "
        "midi minuit heure minute seconde an annee mois semaine hier demain toujours jamais souvent "
        "bientot homme femme enfant garcon fille bebe pere mere parent frere soeur fils oncle tante neveu "
        "niece cousin mamie papi papa maman ami amie voisin chef professeur medecin boulanger paysan "
        "peintre chanteur juge pilote roi reine prince chevalier soldat facteur tete cheveu visage oeil "
        "yeux oreille nez bouche levre dent langue cou epaule bras main doigt pouce ventre dos jambe genou "
        "pied peau coeur sang os chemise pantalon jupe robe veste manteau bonnet chapeau echarpe gant "
        "chaussure botte voiture bus train velo avion bateau taxi metro route rue pont gare port ville "
        "village pays place marche ecole classe cahier livre stylo papier lettre carte journal lire ecrire "
        "compter apprendre demander repondre penser savoir travail bureau argent banque prix magasin "
        "caisse acheter vendre payer cher gratuit loyer impot contrat jeu jouer balle ballon poupee de "
        "sport courir sauter lancer attraper nager danser chanter rire pleurer dormir rever aller venir "
        "voir entendre sentir dire parler faire donner prendre porter chercher trouver aimer detester "
        "vouloir pouvoir devoir suis es est sommes sont ai as avons ont fut vais va vont fait dit pris vu "
        "su eu grand petit long court haut bas large etroit gros mince vieux jeune neuf nouveau bon "
        "mauvais beau belle laid chaud rouge bleu vert jaune noir blanc brun gris violet clair sombre fort "
        "faible vite lent rapide lourd leger un deux trois quatre cinq six sept huit dix onze douze vingt "
        "trente cent mille et ou donc je tu il elle nous vous ils mon ton son notre votre qui que quoi "
        "comment pourquoi quand ici avec sans pour par sur sous dans entre vers chez contre oui non merci "
        "bonjour salut blog internet smartphone radio film photo musique piano guitare violon tambour "
        "flute stade match equipe fete cadeau vacances valise hotel "
        "bouilloire torchon parapluie portefeuille clavier imprimante ordinateur chargeur pile casque "
        "baskets pyjama bouton aiguille ciseaux marteau tournevis echelle pelle brouette tondeuse fontaine "
        "balancoire toboggan maternelle devoirs gomme crayon trousse calendrier anniversaire cortege "
        "concert theatre musee bibliotheque pharmacie dentiste hopital ambulance pansement fievre toux "
        "rhume allergie vaccin recette camembert biscotte poubelle ascenseur trottoir courgette aubergine "
        "gaufre tartine raclette "
        "chili bustiers klaxons serrures ",
        "michel philippe alain nicolas christophe sebastien stephane thierry patrick frederic antoine "
        "francois nathalie isabelle sylvie catherine valerie sandrine stephanie celine sophie aurelie "
        "emilie manon chloe zoe lucas hugo theo enzo nathan henri andre gerard chantal monique francoise "
        "dupont durand macron chirac mitterrand sarkozy moliere balzac flaubert zola proust sartre lyon "
        "marseille toulouse strasbourg montpellier lille grenoble dijon angers nimes toulon brest bretagne "
        "normandie auvergne savoie rhone garonne allemagne espagne italie portugal angleterre irlande "
        "belgique autriche pologne russie grece norvege danemark finlande islande hongrie roumanie "
        "bulgarie croatie serbie albanie turquie coree vietnam thailande mexique perou colombie egypte "
        "maroc tunisie algerie senegal kenya afrique asie amerique europe australie rome madrid lisbonne "
        "moscou prague varsovie budapest athenes oslo tokyo berlin bruxelles geneve etc bibl nonbre "
        "aparaitre developement exemle mangeron boivez disez faisez prendu with house you which street "
        "kevin jordan dylan matthieu thomas vincent arnaud fabrice gilles herve yves xavier damien cedric "
        "ludovic corinne brigitte martine josiane nicole annie laetitia delphine audrey melanie pauline "
        "ines washington chicago shanghai bagdad teheran kaboul jerusalem istanbul ankara varna zagreb "
        "belgrade sofia bucarest kiev minsk riga vilnius tallinn stockholm helsinki copenhague edimbourg "
        "dublin manchester liverpool birmingham turin naples venise palerme munich francfort hambourg "
        "geraldine severine karine magali yannick loic gael erwan ronan tristan jeremy fabien raphael "
        "gregory tanguy aurelien bastien quentin adrien leo lea clara lola lina nadine yvette odette "
        "ginette georgette henriette bernadette amiens perpignan besancon orleans rouen caen metz poitiers "
        "avignon dunkerque chambery annecy bayonne biarritz lorient "
        "jerome mathilde laurent florian camille debussy nantes reims lausanne quebec cameroun jeanne "
        "louise bernard baviere laos meuse douai galilee "},
    {GameLocale::Spanish,
        "casa piso habitacion cocina baño salon techo jardin puerta ventana pared suelo escalera pasillo "
        "balcon terraza garaje llave mesa silla sillon cama armario lampara espejo alfombra cortina cojin "
        "manta reloj cuadro jarron vela horno nevera ducha olla sarten plato taza vaso tenedor cuchillo "
        "cuchara botella caja cesta cubo escoba jabon toalla cepillo peine pan mantequilla queso jamon "
        "huevo huevos leche yogur crema miel mermelada azucar sal pimienta vinagre aceite mostaza harina "
        "manzana pera platano banana cereza uva naranja limon ciruela fresa frambuesa melon piña mango "
        "nuez almendra datil higo sandia patata papa tomate pepino ensalada cebolla ajo zanahoria col "
        "espinaca seta judia guisante lenteja calabaza pimiento maiz arroz pasta sopa carne pollo pato "
        "vaca cerdo pescado salmon trucha pizza tarta pastel galleta helado chocolate caramelo te cafe "
        "cacao zumo jugo agua cerveza vino sidra limonada desayuno almuerzo cena hambre sed comer beber "
        "cortar cocinar freir paella tortilla taco churro perro gato raton caballo burro oveja cabra "
        "conejo zorro lobo oso ciervo mono leon tigre elefante jirafa cebra pajaro aguila buho cuervo "
        "gorrion cisne gallina gallo abeja avispa mosca mosquito araña hormiga gusano caracol rana sapo "
        "arbol rama hoja raiz flor rosa tulipan hierba prado bosque campo montaña colina valle rio lago "
        "mar isla playa arena piedra roca cueva sol luna estrella cielo nube lluvia nieve viento tormenta "
        "niebla rayo trueno hielo calor frio primavera verano otoño invierno enero febrero marzo abril "
        "mayo junio julio agosto lunes martes miercoles jueves viernes sabado domingo dia noche mañana "
        "tarde hora minuto segundo año mes semana hoy ayer siempre nunca pronto ahora luego antes despues "
        "hombre mujer niño niña chico chica bebe padre madre hermano hermana hijo hija abuelo abuela tio "
        "tia sobrino primo mama amigo amiga vecino jefe maestro medico panadero pintor cantante juez "
        "piloto rey reina principe soldado cartero bombero cabeza pelo cara ojo oreja nariz boca labio "
        "diente lengua cuello hombro brazo mano dedo barriga espalda pierna rodilla pie piel corazon "
        "sangre hueso camisa pantalon falda vestido chaqueta abrigo gorro sombrero bufanda guante zapato "
        "bota coche carro autobus tren bici bicicleta avion barco taxi metro calle puente estacion puerto "
        "ciudad pueblo pais plaza escuela clase cuaderno libro lapiz papel carta mapa periodico leer "
        "escribir contar aprender preguntar responder pensar saber trabajo oficina dinero banco precio "
        "tienda comprar vender pagar caro barato gratis alquiler impuesto contrato juego jugar pelota "
        "balon muñeca dado deporte correr saltar lanzar nadar bailar cantar reir llorar dormir soñar ir "
        "venir ver oir sentir decir hablar hacer dar tomar llevar buscar encontrar amar odiar querer poder "
        "deber soy eres es somos son he has ha hemos han fue fui voy va van hizo dijo vio dio tuvo grande "
        "pequeño largo corto alto bajo ancho gordo delgado viejo joven nuevo bueno malo bonito feo "
        "caliente rojo azul verde amarillo negro blanco marron gris claro oscuro fuerte debil rapido lento "
        "pesado ligero uno dos tres cuatro cinco seis siete ocho nueve diez once doce veinte cien mil pero "
        "porque yo tu el ella nosotros ellos mi su nuestro quien que como cuando donde aqui alli con sin "
        "para por sobre en entre hacia desde contra si no gracias hola adios blog internet radio foto "
        "barra guerra tierra torre mucho yoga quiz pub judo surf tablet peli tenis futbol equipo fiesta "
        "regalo maleta hotel musica piano guitarra "
        "anillos tortillas bolsillos abrazos antebrazo contratos ensaladas imposibles rocio noruega serbia "
        "gatito flipar autovia ñoquis "
        "brocoli cortacesped aros ",
        "alvaro antonio francisco juan miguel rafael carlos alejandro fernando sergio alberto pablo jorge "
        "enrique diego javier isabel laura cristina elena raquel beatriz nuria begoña montserrat ines "
        "irene silvia garcia gonzalez rodriguez fernandez martinez sanchez perez gomez ruiz hernandez diaz "
        "muñoz cervantes velazquez dali madrid barcelona zaragoza murcia bilbao valladolid vigo gijon "
        "cadiz toledo salamanca burgos españa francia italia portugal inglaterra alemania belgica polonia "
        "rusia grecia suecia dinamarca finlandia islandia hungria rumania bulgaria croacia albania turquia "
        "japon vietnam tailandia mexico colombia venezuela bolivia paraguay uruguay egipto marruecos tunez "
        "argelia kenia africa america europa australia londres paris lisboa moscu praga varsovia budapest "
        "atenas oslo tokio berlin viena bruselas galicia asturias cataluña aragon etc haiga nadien hacido "
        "ponido the with house you which street adrian ruben ivan oscar victor hector julian gonzalo "
        "ignacio agustin ricardo roberto eduardo gabriel joaquin mateo hugo paula sara claudia sandra "
        "andrea alicia monica susana lorena yolanda washington chicago boston pekin shanghai bagdad "
        "teheran kabul jerusalen estambul ankara zagreb belgrado sofia bucarest kiev estocolmo helsinki "
        "copenhague dublin manchester liverpool napoles venecia munich frankfurt hamburgo guadalajara "
        "monterrey bogota santiago medellin leonor eusebio nicolas ernesto alfonso fermin lorenzo felix "
        "jaime guillermo emilio alfredo mario eva noelia vanesa sonia lorca unamuno quevedo buñuel "
        "almodovar badajoz caceres albacete huelva lugo pontevedra teruel soria segovia lerida gerona "
        "pamplona logroño santander "
        "jesucristo mahoma lopez canada sevilla tarragona "
        "juanes diegos venezuelas hnos "},
    {GameLocale::Italian,
        "casa appartamento camera cucina bagno salotto cantina tetto giardino porta finestra muro "
        "pavimento scala corridoio balcone terrazza garage chiave tavolo sedia poltrona divano letto "
        "armadio lampada specchio tappeto tenda cuscino coperta orologio sveglia quadro vaso candela forno "
        "frigo doccia pentola padella piatto tazza bicchiere forchetta coltello cucchiaio bottiglia "
        "scatola cesto secchio scopa sapone spazzola pettine pane burro formaggio prosciutto uovo uova "
        "latte panna miele marmellata zucchero sale pepe aceto olio senape farina mela pera banana "
        "ciliegia uva arancia limone prugna fragola lampone melone ananas mango noce mandorla dattero fico "
        "pesca albicocca patata pomodoro cetriolo insalata cipolla aglio carota cavolo spinaci fungo "
        "funghi fagiolo pisello lenticchia zucca peperone mais riso pasta zuppa carne pollo anatra manzo "
        "maiale pesce salmone trota pizza torta biscotto gelato cioccolato caramella te caffe cacao succo "
        "acqua birra vino colazione pranzo cena fame sete mangiare bere tagliare cuocere risotto ravioli "
        "pizzeria gnocco gnocchi bruschetta lasagna tiramisu cane gatto topo cavallo mucca asino pecora "
        "capra coniglio volpe lupo orso cervo scimmia leone tigre elefante giraffa zebra uccello aquila "
        "gufo corvo passero merlo cicogna cigno gallina gallo ape vespa mosca zanzara ragno formica verme "
        "lumaca rana albero ramo foglia radice fiore rosa tulipano erba prato bosco campo montagna collina "
        "valle fiume lago mare isola spiaggia sabbia pietra roccia grotta sole luna stella cielo nuvola "
        "pioggia neve vento tempesta nebbia lampo tuono gelo caldo freddo primavera estate autunno inverno "
        "gennaio febbraio marzo aprile maggio giugno luglio agosto lunedi martedi giovedi venerdi sabato "
        "domenica giorno notte mattina sera ora minuto secondo anno mese settimana oggi ieri domani sempre "
        "mai spesso presto adesso uomo donna bambino ragazzo ragazza neonato padre madre fratello sorella "
        "figlio figlia nonno nonna zio zia nipote cugino mamma papa amico amica vicino capo maestro medico "
        "panettiere pittore cantante giudice pilota re regina principe soldato postino testa capelli viso "
        "occhio orecchio naso bocca labbro dente lingua collo spalla braccio mano dito pancia schiena "
        "gamba ginocchio piede pelle cuore sangue osso camicia pantaloni gonna vestito giacca cappotto "
        "berretto cappello sciarpa guanto scarpa stivale macchina autobus treno bici bicicletta aereo "
        "barca metro strada ponte stazione porto citta paese piazza scuola classe quaderno libro penna "
        "carta lettera mappa giornale leggere scrivere contare imparare chiedere rispondere pensare sapere "
        "lavoro ufficio soldi banca prezzo negozio comprare vendere pagare caro gratis affitto tassa "
        "contratto euro gioco giocare palla pallone bambola dado sport correre saltare lanciare nuotare "
        "ballare cantare ridere piangere dormire sognare andare venire vedere sentire dire parlare fare "
        "dare prendere portare cercare trovare amare odiare volere potere dovere sono sei siamo siete ho "
        "hai ha hanno era ero vado va vanno fece disse vide diede ebbe bevvi bevo grande piccolo lungo "
        "corto alto basso largo stretto grasso magro vecchio giovane nuovo buono cattivo bello brutto "
        "rosso blu verde giallo nero bianco marrone grigio viola chiaro scuro forte debole veloce lento "
        "pesante leggero uno due tre quattro cinque sette otto nove dieci undici dodici venti cento mille "
        "ma perche io tu lui lei noi voi loro mio tuo suo nostro chi che come quando dove qui con senza "
        "per su sotto in tra fra verso contro si no grazie ciao blog internet radio foto film zoo gol "
        "tennis musica piano chitarra violino tamburo flauto stadio partita squadra festa regalo vacanza "
        "valigia albergo hotel bar ruppi rifare pellicano ",
        "giuseppe giovanni antonio mario vincenzo pietro carlo giorgio andrea alessandro matteo lorenzo "
        "davide maria anna giuseppina teresa giovanna caterina elena martina giulia valentina federica "
        "silvia paola simona manzoni puccini garibaldi mussolini berlusconi roma milano napoli torino "
        "palermo genova firenze catania venezia verona padova trieste perugia livorno italia francia "
        "spagna portogallo inghilterra irlanda scozia germania belgio polonia russia grecia norvegia "
        "svezia danimarca finlandia islanda ungheria romania bulgaria croazia serbia albania turchia "
        "giappone vietnam thailandia canada messico brasile peru egitto marocco tunisia algeria kenya "
        "africa asia america europa australia londra parigi madrid lisbona praga varsavia budapest atene "
        "oslo tokyo hamburgo bruxelles sicilia sardegna puglia piemonte lombardia liguria ecc tevere arno "
        "adige etna vesuvio petrarca boccaccio andiedi prenduto scrivuto vieno squola propio aereoporto "
        "the with house you which street roberto stefano riccardo claudio maurizio fabio luca nicola "
        "simone daniele gabriele enrico emanuele filippo tommaso edoardo leonardo giacomo raffaele "
        "domenico michele angela rita rosaria antonella daniela laura monica cristina elisa ilaria "
        "eleonora beatrice sofia washington chicago boston pechino shangai bagdad teheran cabul "
        "gerusalemme istanbul ankara zagabria belgrado bucarest kiev stoccolma helsinki copenaghen dublino "
        "edimburgo manchester liverpool lione marsiglia nizza francoforte amburgo barcellona siviglia "
        "siracusa taranto cagliari sassari pescara ancona arianna camilla ginevra ivan igor nicolo samuele "
        "mirko manuel ernesto umberto alfredo aldo gino renato silvio sergio ugo livio emilia ravenna "
        "rimini ferrara piacenza pistoia pisa lucca arezzo siena grosseto rieti viterbo frosinone "
        "benevento avellino salerno caserta matera cosenza catanzaro crotone agrigento caltanissetta enna "
        "ragusa nuoro oristano "},
    {GameLocale::Portuguese,
        "casa apartamento quarto cozinha banheiro sala porao telhado jardim porta janela parede chao "
        "escada corredor varanda garagem chave mesa cadeira poltrona sofa cama armario lampada espelho "
        "tapete cortina almofada cobertor relogio quadro vaso vela forno geladeira chuveiro panela "
        "frigideira prato xicara copo garfo faca colher garrafa caixa cesta balde vassoura sabao toalha "
        "escova pente pao manteiga queijo presunto ovo ovos leite iogurte creme mel geleia açucar sal "
        "pimenta vinagre oleo azeite mostarda farinha maça pera banana cereja uva laranja limao ameixa "
        "morango framboesa melao abacaxi manga noz amendoa caju açai goiaba melancia batata tomate pepino "
        "salada cebola alho cenoura couve espinafre cogumelo feijao ervilha lentilha abobora pimentao "
        "milho arroz massa sopa carne frango pato vaca porco peixe salmao truta pizza bolo torta biscoito "
        "sorvete chocolate bala cha cafe cacau suco agua cerveja vinho limonada almoço jantar lanche fome "
        "sede comer beber cortar cozinhar lanchonete churrasco feijoada brigadeiro cachorro gato rato "
        "cavalo burro ovelha cabra coelho raposa lobo urso veado macaco leao tigre elefante girafa zebra "
        "capivara passaro aguia coruja corvo pardal cegonha cisne galinha galo abelha vespa mosca mosquito "
        "aranha formiga minhoca caracol sapo arvore galho folha raiz flor rosa tulipa grama prado floresta "
        "campo montanha colina vale rio lago mar ilha praia areia pedra rocha caverna sol lua estrela ceu "
        "nuvem chuva neve vento tempestade neblina raio trovao gelo calor frio primavera verao outono "
        "inverno janeiro fevereiro março abril maio junho julho agosto segunda terça quarta quinta sexta "
        "sabado domingo dia noite manha tarde hora minuto segundo ano mes semana hoje ontem amanha sempre "
        "nunca logo agora antes depois homem mulher criança menino menina bebe pai mae irmao irma filho "
        "filha avo tio tia sobrinho primo mamae papai amigo amiga vizinho chefe professor medico padeiro "
        "pintor cantor juiz piloto rei rainha principe soldado carteiro bombeiro goleiro cabeça cabelo "
        "rosto olho orelha nariz boca labio dente lingua pescoço ombro braço mao dedo barriga costas "
        "perna joelho pe pele coraçao sangue osso camisa calça saia vestido jaqueta casaco gorro chapeu "
        "cachecol luva sapato bota carro onibus trem bicicleta aviao barco taxi metro rua ponte estaçao "
        "porto cidade aldeia pais praça carona escola classe caderno livro lapis papel carta mapa jornal "
        "ler escrever contar aprender perguntar responder pensar saber trabalho escritorio dinheiro banco "
        "preço loja comprar vender pagar caro barato gratis aluguel imposto contrato registro contato "
        "jogo jogar bola boneca dado esporte time gols correr pular lançar nadar dançar cantar rir "
        "chorar dormir sonhar planejar ir vir ver ouvir sentir dizer falar fazer dar pegar levar buscar "
        "encontrar amar odiar querer poder dever sou es somos sao tenho tem temos foi fui vou vai vao fez "
        "disse viu deu teve grande pequeno longo curto alto baixo largo gordo magro velho jovem novo bom "
        "mau bonito feio quente vermelho azul verde amarelo preto branco marrom cinza claro escuro forte "
        "fraco rapido lento pesado leve um dois tres quatro cinco seis sete oito nove dez onze doze vinte "
        "cem mil ou mas porque eu voce ele ela nos eles meu seu nosso quem que como quando onde aqui com "
        "sem para por sobre em entre ate contra sim nao obrigado oi tchau blog internet radio foto filme "
        "musica piano violao tambor flauta estadio partida equipe festa presente ferias mala hotel samba "
        "futebol celular "
        "incapaz desconfortavel transportavel atinge aipo ",
        "jose joao antonio francisco carlos pedro lucas luiz rafael daniel marcelo eduardo felipe rodrigo "
        "manoel mateus andre maria francisca antonia adriana juliana fernanda aline sandra camila amanda "
        "jessica leticia julia luciana vanessa mariana silveira rodrigues alves gomes bolsonaro brasilia "
        "curitiba manaus goiania teresina maceio florianopolis cuiaba aracaju niteroi portugal espanha "
        "italia inglaterra irlanda escocia alemanha belgica polonia grecia noruega suecia dinamarca "
        "finlandia islandia hungria romenia bulgaria croacia albania turquia japao coreia vietna tailandia "
        "mexico venezuela bolivia paraguai uruguai egito marrocos tunisia argelia quenia africa america "
        "europa australia londres paris lisboa varsovia budapeste atenas oslo toquio berlim bruxelas "
        "pernambuco tocantins etc iorgute serumano fazido sombrancelha the with house you which street "
        "gustavo gabriel leonardo thiago tiago diego vinicius fabio sergio roberto ricardo fernando "
        "rogerio renato anderson wellington wesley igor hugo sebastiao raimundo geraldo beatriz larissa "
        "isabela rafaela carolina gabriela claudia cristina monica simone renata tatiana sonia washington "
        "chicago boston pequim xangai bagda teera cabul jerusalem istambul ancara zagreb belgrado sofia "
        "bucareste estocolmo helsinque copenhague dublin manchester liverpool napoles florença veneza "
        "munique frankfurt hamburgo barcelona sevilha coimbra uberlandia sorocaba joinville blumenau "
        "otavio danilo douglas edson emerson fabricio jorge julio leandro mauricio murilo nelson osvaldo "
        "renan robson samuel saulo valter wagner adriano alexandre alberto arnaldo cecilia denise eliane "
        "elisa flavia gisele heloisa ingrid isadora joana karina lorena natalia olivia priscila raquel "
        "sabrina silvia suzana viviane yasmin maringa petropolis salamanca "
        "lisboas ricardos senegales "},
    {GameLocale::Turkish,
        "internet ev evler oda mutfak banyo salon çatı bahçe kapı pencere duvar zemin merdiven koridor "
        "balkon teras garaj anahtar masa sandalye koltuk yatak dolap lamba ayna halı perde yastık "
        "battaniye saat resim vazo mum fırın buzdolabı duş tencere tava tabak fincan bardak çatal "
        "bıçak kaşık şişe kutu sepet kova süpürge sabun havlu fırça tarak ekmek tereyağı "
        "peynir yumurta süt yoğurt krema bal reçel şeker tuz biber sirke yağ hardal un zeytin simit "
        "börek elma armut muz kiraz üzüm portakal limon erik çilek ahududu kavun karpuz ananas mango "
        "kivi ceviz badem hurma incir şeftali patates domates salatalık salata soğan sarımsak havuç "
        "lahana ıspanak mantar fasulye bezelye mercimek kabak mısır pirinç makarna çorba pilav et "
        "tavuk ördek inek domuz balık somon alabalık pizza pasta kek kurabiye dondurma çikolata çay "
        "kahve kakao meyve su bira şarap ayran limonata kahvaltı açlık susuzluk yemek içmek kesmek "
        "pişirmek kebap köfte döner baklava lokum köpek kedi fare at eşek koyun keçi tavşan tilki "
        "kurt ayı geyik maymun aslan kaplan fil zürafa zebra kuş kartal baykuş karga serçe leylek "
        "kuğu horoz arı sinek sivrisinek örümcek karınca solucan salyangoz kurbağa ağaç dal yaprak "
        "kök çiçek gül lale çimen çayır orman tarla dağ tepe vadi nehir göl deniz ada plaj kum "
        "taş kaya mağara güneş ay yıldız gökyüzü bulut yağmur kar rüzgar fırtına sis şimşek "
        "buz sıcak soğuk ilkbahar yaz sonbahar kış ocak şubat mart nisan mayıs haziran temmuz "
        "ağustos eylül ekim kasım aralık pazartesi salı çarşamba perşembe cuma cumartesi pazar "
        "gün gece sabah akşam öğle dakika saniye yıl hafta bugün dün yarın hep asla bazen şimdi "
        "sonra önce adam kadın çocuk oğlan kız bebek baba anne kardeş abla ağabey oğul dede nine "
        "amca dayı teyze hala yeğen kuzen arkadaş komşu patron öğretmen doktor fırıncı ressam "
        "şarkıcı yargıç pilot kral kraliçe prens asker postacı baş saç yüz göz kulak burun "
        "ağız dudak diş dil boyun omuz kol el parmak karın sırt bacak diz ayak deri kalp kan kemik "
        "gömlek pantolon etek elbise ceket palto bere şapka atkı eldiven ayakkabı çizme araba otobüs "
        "tren bisiklet uçak gemi taksi metro yol sokak köprü istasyon liman şehir köy ülke meydan "
        "okul sınıf defter kitap kalem kağıt mektup harita gazete okumak yazmak saymak öğrenmek "
        "sormak düşünmek bilmek iş ofis para banka fiyat dükkan almak satmak ödemek pahalı ucuz "
        "bedava kira vergi sözleşme oyun oynamak top zar spor koşmak atlamak atmak yüzmek gülmek "
        "ağlamak uyumak gitmek gelmek görmek duymak söylemek konuşmak yapmak vermek taşımak aramak "
        "bulmak sevmek istemek geldim gitti gördü aldı verdi oldu geliyor gidiyor geldi baktı evde "
        "evden okula arabada büyük küçük uzun kısa yüksek alçak geniş dar şişman zayıf yaşlı "
        "genç yeni eski iyi kötü güzel çirkin kırmızı mavi yeşil sarı siyah beyaz kahverengi gri "
        "pembe mor açık koyu güçlü hızlı yavaş ağır hafif bir iki üç dört beş altı yedi "
        "sekiz dokuz on yirmi otuz kırk elli bin ve ama çünkü ben sen biz siz onlar benim senin kim ne "
        "nasıl neden nerede burada ile için gibi kadar karşı evet hayır selam merhaba radyo film "
        "müzik piyano gitar keman davul flüt takım bayram hediye tatil bavul otel maç gol futbol renk "
        "ışık ses koku tat kalın ince dolu boş temiz kirli tatlı acı ekşi yaş kuru sert yumuşak "
        "ıslak derin sığ erken geç uzak yakın sağ sol üst alt iç dış orta kenar köşe "
        "tost peçete şemsiye çanta valiz cüzdan klavye yazıcı bilgisayar pil kulaklık kazak pijama "
        "fermuar düğme iplik iğne makas çekiç tornavida kürek çeşme salıncak kaydırak anaokulu "
        "ödev silgi cetvel takvim balon konser tiyatro müze kütüphane eczane dişçi hastane ambulans "
        "bandaj ateş öksürük nezle alerji aşı tarif lahmacun dolma sarma asansör kaldırım çöp "
        "patlıcan poğaça "
        "hepiniz önceden hükümet "
        "ped tsunami koronavirüs özgüven önyargı farkındalık grafiker ",
        "cengiz floransa kayseri mehmet mustafa ahmet hüseyin ibrahim ismail osman yusuf ömer süleyman "
        "abdullah mahmut fatma ayşe hatice zeynep meryem zehra hanife merve zeliha esra büşra tuğba "
        "erdoğan atatürk ecevit demirel inönü öztürk istanbul ankara izmir antalya konya gaziantep "
        "diyarbakır eskişehir trabzon erzurum malatya manisa türkiye almanya fransa ispanya italya "
        "portekiz ingiltere irlanda iskoçya belçika isviçre avusturya polonya rusya yunanistan norveç "
        "isveç danimarka finlandiya izlanda macaristan romanya bulgaristan hırvatistan sırbistan "
        "japonya hindistan vietnam tayland meksika brezilya kolombiya küba tunus cezayir kenya afrika "
        "asya amerika avrupa avustralya londra paris madrid lizbon moskova varşova budapeşte atina oslo "
        "berlin brüksel anadolu trakya karadeniz fırat vs vb bkz yanlız herkez süpriz orjinal egsoz "
        "şöför laboratuar house you street burak serkan gökhan orhan erhan turgut bülent ilker tarık "
        "sibel nurcan aysel songül nermin betül kübra şeyma washington chicago boston pekin şanghay "
        "kudüs zagreb belgrad sofya bükreş stockholm helsinki kopenhag dublin manchester liverpool "
        "napoli venedik münih frankfurt hamburg barselona sevilla sivas amasya kastamonu zonguldak "
        "bilecik kütahya isparta muğla edirne tekirdağ hacer nurten leyla nilgün zuhal ayten ayhan "
        "nihat necati nuri orçun rüstem sabri sedat sinan taner timur tuncay vedat ercan erdal erol "
        "ferhat gürkan harun kenan çanakkale çankırı giresun gümüşhane hakkari kırşehir "
        "nevşehir niğde rize sinop siirt şırnak yozgat bitlis bingöl tunceli ardahan iğdır "
        "selçuk özal ukrayna suriye irak iran "},
};

// Looks up a word in the spelling that people write. The word is first converted for the locale of
// the list itself, so a caller can't pass a locale that doesn't match. The tests use this helper
// for words typed in the source. Words that come out of a list are already in its own form and are
// looked up directly.
bool HasWord(const Dawg& list, const Text& word) {
    // The conversion has to come before the lookup, as the list compares words in its own form, in
    // which a letter of several characters may be written differently.
    return list.HasWord(CharacterMappings::ConvertAllMultiCharacters(list.Locale(), word));
}

// Both return a part of the words: those that the list lacks, and those that it has.
std::vector<Text> MissingWords(const Dawg& list, const char* words) {
    // Split makes a new list of the words, which can then be thinned out without touching the
    // string.
    std::vector<Text> missing = Split(words, " ", true);
    // What the list knows is removed, so an empty result means success. The rest keeps its order.
    // If the list knows "house" but not "tree", then "house tree" gives just "tree", and this word
    // appears in the message of the failed test.
    std::erase_if(missing, [&](auto& word) { return HasWord(list, word); });
    return missing;
}
// The mirror image of MissingWords. Here, too, an empty result means success, so tests can check
// both with the same matcher. Keep the two apart when adding a test: if the wrong one is called, a
// correct list fails with nearly all its words in the message.
std::vector<Text> AcceptedWords(const Dawg& list, const char* words) {
    std::vector<Text> accepted = Split(words, " ", true);
    // The negation is the one difference from MissingWords: words that the list lacks are removed,
    // and those that it wrongly accepts stay.
    std::erase_if(accepted, [&](auto& word) { return !HasWord(list, word); });
    return accepted;
}

// Reads one of the game's own lists. ReadDawgFile would return a list that is made for tests.
Dawg GameList(const DawgFile& file) {
    // On Linux, this link leads to the running program. The word lists are looked for in a folder
    // beside it, so they are found from whatever folder the test is started. Where there is no
    // such link, read_symlink throws, and the test fails before it checks a word.
    const auto folder = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "content/words";
    // The result of ReadFile is used without a check, so the build must have put the list in its
    // place before this test runs. Nothing is cached here: each call reads the file and builds the
    // word graph again. Therefore, tests with several checks on one list keep it in a variable.
    return Dawg(*ReadFile(folder / file.FileName().Str()), file.Locale);
}

}

// A broad check of quality that tolerates a few wrong words, in contrast to the tests below, which
// check chosen words without tolerance. The expectations don't end the test, so one run shows the
// problems of all languages in the table.
TEST(WordLists, HaveEverydayWordsAndRefuseWrongOnes) {
    for (auto& [locale, everyday, refused] : Languages) {
        // Without a type, the file is that of the full list, which decides what players may lay.
        // The shorter lists are asked for with a DawgType.
        const Dawg list = GameList({locale});
        const auto missing = MissingWords(list, everyday);
        const auto accepted = AcceptedWords(list, refused);
        // The helpers return just the words that fail, so the strings are split once more to get
        // the totals from which the limits are computed. A word that stands twice in a row of the
        // table counts twice in the total and, if it fails, twice among the failures.
        const size_t words = Split(everyday, " ", true).size();
        const size_t others = Split(refused, " ", true).size();
        // Keeps the samples large enough for the limits below. These are rounded down, so with
        // fewer than 100 words a single failure would be too many. With 500 words, five may be
        // missing, and with 200 refused words, two may be accepted.
        EXPECT_GE(words, 500u);
        EXPECT_GE(others, 200u);
        // One word in a hundred may be wrong.
        EXPECT_LE(missing.size(), words / 100) << EnumName(locale) << " lacks " << Join(missing, " ");
        // The same limit for the refused words: with 450 of them, 450 / 100 gives 4, so a fifth
        // accepted word fails the test. The message lists the accepted words, so it shows at once
        // whether they are names or mistakes in spelling.
        EXPECT_LE(accepted.size(), others / 100) << EnumName(locale) << " accepts " << Join(accepted, " ");
    }
}

// The counterpart to the refused names. A filter that removes everything that looks like a name or
// an abbreviation would also take away real words, and this test notices it. In German, "polen"
// and "schweden" are also forms of the words for a Pole and a Swede, "oden" is the plural of
// "Ode", and "reims" is the genitive of "Reim".
TEST(WordLists, HoldWordsThatAreSpeltLikeNamesAndAbbreviations) {
    // The words of a locale are chosen because they collide with a name or a short form. In
    // Italian, "dora" is a form of "dorare" (to gild), "marciano" means "they march", and
    // "spalato" is the participle of "spalare" (to shovel). In Spanish, "vid" is a vine, "noes" is
    // the plural of "no", and "xi" is a Greek letter.
    const std::pair<GameLocale, const char*> cases[] = {
        {GameLocale::English_US, "abba chia diff hist prod"},
        {GameLocale::German,
            "polen schweden bayern böhmen bettes gouda internets jasmin kai oden reg reims schiris"},
        {GameLocale::French, "baleares landerneau soap visu"},
        {GameLocale::Spanish, "lucas noes vid xi"},
        {GameLocale::Italian,
            "calciano caselli como dora emiliana giordani marciano sellero spalato zappala"},
        {GameLocale::Portuguese, "berne cartum geminiano gnu londrina lourinho poa"},
    };
    // A word may stand here and still be a name elsewhere. But it must not be among the refused
    // words of the same language above, or the two tests would ask for opposite things.
    for (auto& [locale, words] : cases) {
        // One missing word is enough to fail. The list is a temporary object that lives until the
        // end of this statement, long enough for the lookup. The name of the locale is in the
        // message because the words alone may not tell which list lacks them.
        EXPECT_THAT(MissingWords(GameList({locale}), words), testing::IsEmpty()) << EnumName(locale);
    }
}

// British English isn't in the table of languages, so its full list is checked here and in the
// later tests that name its locale. The words are a small sample, and each of them has to come out
// right.
TEST(WordLists, BritishHasWordsThatItsSourceLacks) {
    const Dawg list = GameList({GameLocale::English_GB});
    // Apart from rare words such as "glebe" (land of a church) and "wizen" (to shrivel), this has
    // "whiskey", the spelling that goes with Irish and American brands. British English must have
    // it although "whisky" is more usual there.
    EXPECT_THAT(MissingWords(list, "borage glebe costumier wizen naught whiskey"), testing::IsEmpty());
    // American spellings of "colour" and "plough". If the American list were mixed into the
    // British one or loaded in its place, these two would turn up.
    EXPECT_THAT(AcceptedWords(list, "color plow"), testing::IsEmpty());
}

// German words have many forms, and a list that is put together from several sources tends to have
// gaps among them. The first half asks for correct forms of different kinds, the second for forms
// that a rule would build if it were applied to the wrong word.
TEST(WordLists, GermanHasFormsThatItsSourcesLack) {
    const Dawg list = GameList({GameLocale::German});
    // Among these are the case forms "tonbands", "tonbandes" and "tonbande" of one noun, short
    // imperatives such as "spinn" and "fahr", and "anzurempeln", where "zu" stands between prefix
    // and verb. "bräche" and "gössen" are subjunctives of strong verbs, "umrührst" is a separable
    // verb as it stands in a subordinate clause, and "sehet" is an old plural imperative.
    // "schliess" and "beiss" have "ss" because the lists write it for "ß".
    const char* words =
        "tonbands tonbandes tonbande volksfestes fakirs rückens zäumt johlst spinn murr bet fahr "
        "anrempeln anzurempeln abdrängen auswringen eindösen aufplustern schliess giess beiss geniess "
        "bräche gössen platane waran event pöbeln hü losging missriet umrührst anzubeissen sehet";
    EXPECT_THAT(MissingWords(list, words), testing::IsEmpty());
    // Each word breaks a limit of a rule. The imperative of "abholen" is two words, "hol ab", that
    // of "rechnen" keeps its "e", and that of "geben" is "gib". "zwingen" has the past "zwang",
    // and "begleiten" has the regular past "begleitete", not "beglitt". "Pirat" has the genitive
    // "Piraten". In "vorzuhergehen", the "zu" stands inside the prefix, while "vorherzugehen" is
    // right. "quentchen" is the old spelling of "Quäntchen".
    const char* wrong =
        "abhol rechn geb könn zwingte pirats verwandters ben de beglitt abnormst vorzuhergehen quentchen";
    EXPECT_THAT(AcceptedWords(list, wrong), testing::IsEmpty());
}

// In French, the participle of a verb that takes no direct object and forms its past with "avoir"
// doesn't change. So "hesiter" and "dormir" have one participle each, without feminine or plural
// forms. The test checks this from both sides, so that neither too many nor too few forms get into
// the list.
TEST(WordLists, FrenchVerbsWithoutObjectsHaveOneParticiple) {
    const Dawg list = GameList({GameLocale::French});
    // These show where the rule ends. "endormie" is right because "endormir" takes an object, and
    // "venues" is right because "venir" forms its past with "etre" and so agrees with the subject.
    // "desobeie" is an exception, as this verb can be used in the passive without a direct object.
    // "hesite" stands for the present and the participle at once, since the tiles have no accents.
    const char* words = "hesite dormi endormie venues desobeie dinee foiree rebaissee cliquetes departissait";
    EXPECT_THAT(MissingWords(list, words), testing::IsEmpty());
    // The first three are the feminine and plural forms that these verbs don't have. "fuissait"
    // follows the pattern of "finir", but the imperfect of "fuir" is "fuyait".
    EXPECT_THAT(AcceptedWords(list, "hesitee hesitees dormie fuissait"), testing::IsEmpty());
}

// Spanish writes a pronoun and the imperative before it as one word. Such words can't be taken
// from a list of plain verb forms but have to be built, and that must start from the true
// imperative of each verb.
TEST(WordLists, SpanishHasImperativesWithPronouns) {
    const Dawg list = GameList({GameLocale::Spanish});
    // "permiteme" is "permite" with "me", "sigame" is "siga" with "me", and "matenlo" is "maten"
    // with "lo". So the informal, the polite and the plural imperative each have an example. In
    // ordinary spelling they have an accent, which the tiles leave out.
    EXPECT_THAT(MissingWords(list, "permiteme sigame matenlo disculpeme"), testing::IsEmpty());
    // "venir", "salir" and "tener" have the short imperatives "ven", "sal" and "ten", so "venme",
    // "salme" and "tenme" would be right. "vieneme", "saleme" and "tieneme" come from the present
    // tense instead. "desaprobabale" has a pronoun behind an imperfect, which isn't an imperative
    // at all.
    EXPECT_THAT(AcceptedWords(list, "vieneme saleme tieneme desaprobabale follame"), testing::IsEmpty());
}

// The same joining of verb and pronoun, for the other two forms that allow it. Here the verb must
// be able to have an object, and the gerund must have its true stem before the pronoun is added.
TEST(WordLists, SpanishInfinitivesAndGerundsTakePronouns) {
    const Dawg list = GameList({GameLocale::Spanish});
    // "seguirle" and "convencerle" are infinitives with "le", and "doblandose" is the gerund
    // "doblando" with "se".
    EXPECT_THAT(MissingWords(list, "seguirle convencerle doblandose"), testing::IsEmpty());
    // "nacer" (to be born) has no object, so it can't take "lo". The gerund of "requerir" is
    // "requiriendo" and that of "entender" is "entendiendo", so the second and third word have
    // wrong stems: one keeps the vowel of the infinitive, and the other takes over that of
    // "entiendo".
    EXPECT_THAT(AcceptedWords(list, "nacerlo requeriendolo entiendolo follarle"), testing::IsEmpty());
}

// Irregular Italian verbs must have their irregular forms, and the regular ones that a rule would
// give must be absent. Many words of the two strings are pairs, a right form and the false one
// that would stand in its place, so a verb that is treated as regular fails both checks.
TEST(WordLists, ItalianVerbsHaveOnlyTheirIrregularForms) {
    const Dawg list = GameList({GameLocale::Italian});
    // "so", "posso", "tengo" and "piaccio" are first persons of "sapere", "potere", "tenere" and
    // "piacere". "vedro" is the future of "vedere", with its accent left out, and "presi" is the
    // past of "prendere". "datelo" and "dartelo" have pronouns joined to an imperative and to an
    // infinitive that has lost its last vowel.
    const char* words =
        "vedro incombera presi so posso tengo piaccio colgo salgo appaio muoio candisco invii "
        "contieni datelo dartelo abituarcisi cuce";
    EXPECT_THAT(MissingWords(list, words), testing::IsEmpty());
    // The right forms are "vedro" for "vedero", "presi" for "prendei", "so" for "sapo", "possono"
    // for "potono", "tengo" for "teno", "colgo" for "coglio", "risalgo" for "risalo", "appaio" for
    // "apparo" and "candisco" for "cando". "essere" has "era" and not "esseva", and "bere" has
    // "bevemmo" and not "bemmo".
    const char* wrong =
        "vedero prendei sapo potono teno piaco coglio risalo apparo cando invino esseva bemmo datotelo";
    EXPECT_THAT(AcceptedWords(list, wrong), testing::IsEmpty());
}

// The same two-sided check for Portuguese. Its verbs change vowels within the stem, change the
// spelling of a consonant before certain endings, or follow the pattern of the verb from which
// they are derived. For each of these, the strings have right and wrong examples.
TEST(WordLists, PortugueseHasOnlyTrueFormsOfIrregularVerbs) {
    const Dawg list = GameList({GameLocale::Portuguese});
    // The vowel changes in "sigo" from "seguir", "agridem" from "agredir" and "sobes" from
    // "subir". "dirijo" and "emerjo" have a "j" and "toque" has a "qu" so that the sound of the
    // verb stays the same. "reviu" follows "ver", "entretinha" follows "ter", and "interveio"
    // follows "vir". The last words are no verb forms: "barzinhos", for example, is a diminutive
    // in the plural.
    const char* words =
        "sigo persiga conduz agridem sobes requeiro reviu entretinha interveio descoberto constroi roi passeia "
        "odeio toque dirijo extinga emerjo refoge retrogride cansadissimo repolegar barzinhos vestais";
    EXPECT_THAT(MissingWords(list, words), testing::IsEmpty());
    // Several of these are the regular counterparts: "seguo" for "sigo", "agredem" for "agridem",
    // "requero" for "requeiro", "reveu" for "reviu", "interviu" for "interveio", "descobrido" for
    // "descoberto", "passea" for "passeia", "odiam" for "odeiam", "tocei" for "toquei" and
    // "dirigo" for "dirijo". In "solviu", a verb in "-er" has the ending of one in "-ir".
    const char* wrong =
        "seguo persegua agredem subem sube requero reveu entreteu interviu descobrido passea odiam tocei dirigo "
        "extinguo solviu incra amamo polegou souis";
    EXPECT_THAT(AcceptedWords(list, wrong), testing::IsEmpty());
}

// Turkish puts tense, negation, ability and person into endings of the verb, so one verb has a
// great many forms, and a dictionary doesn't list them one by one. The test takes single forms
// from different verbs to see that the endings are combined as they should be.
TEST(WordLists, TurkishHasAllPersonsOfAVerb) {
    const Dawg list = GameList({GameLocale::Turkish});
    const char* words =
        "süpürdün oynuyordun temizlemediniz pişirmelisin kaybedemedim gülümsüyor tavamda doymazsa haşlayınca "
        "üşenmiştir içsene blogla";
    EXPECT_THAT(MissingWords(list, words), testing::IsEmpty());
    EXPECT_THAT(AcceptedWords(list, "gelmemedi gidemeyemez oynayıyor masadım"), testing::IsEmpty());
}

// Some words of the spelling dictionary are mistakes, and some nouns look like verbs.
TEST(WordLists, TurkishHasNoFalseForms) {
    // Each pair has right words first and then false ones that a similar rule would give. "ırmak"
    // (river) and "damak" (palate) end like infinitives, which would lead to the false verb forms
    // beside them. A "k" at the end often changes before a vowel, as in "ekmeği", and the
    // infinitive "yapmak" becomes "yapmayı". "göğüs" loses a vowel in "göğsü", "hak" doubles its
    // last letter in "hakkı", and "saat" takes "i" although its own vowels would ask for another
    // ending.
    const std::pair<const char*, const char*> cases[] = {
        {"ırmaklar damakta", "ırmış damıyor"},  // a river isn't a verb
        {"yapmayı ekmeği", "yapmakı ekmeki"},
        {"çıkmaza yaramazı", "etmeze vermezi"},
        {"çocuksu kürsüye hissi", "buzsu dostsu"},
        {"düşerdin çıkarız kaçırdım", "kaçırız bitiriz"},
        {"gelir durur varır ölür seçer döner güler", "geler durar varar öler seçir dönür gülür"},
        {"koştu tuttu kaçtı seçti", "koşdu tutdu kaçdı seçdi koşti"},
        {"başlıyor oynuyor söylüyor okuyor diyen", "başlayor oynayor söyleyor deyor deyen"},
        {"göğsü çiçeği sonucu saati suyu", "göğüsü çiçeki sonuçu saatı susu"},
        {"vişneme birahanemizden", "olmamaz yapmamaz gelmeyivermez"},
        {"kaydı gücü hakkı şimdi", "kayıtı güçü hakı simdi"},
        {"diski lükse dokuman özelik rantsal kabuksu", "gitardın bakırsam"},
        {"sizlere sizinle değiliz herkesten kendiyle", "sizimiz senimiz değilimiz herkesimiz kendiye"},
        {"deyip deyin akarsuyla", "diyip diyin akarsula"},
        {"düşeyazar karamelli jonglörlük hackerlar babamlara teki", "düşeyazır"},
        {"gelmeyin içmesene kimini nicedir peptidi", "gelemeyin içemesene kimiyi niceyi peptiti"},
        {"uysallık küreklerle", "uysallı tekinli kürekçe"},
    };
    // One list serves all the pairs, so it is built once before the loop.
    const Dawg list = GameList({GameLocale::Turkish});
    // A pair checks one rule in both directions. Verbs of one syllable, for instance, differ in
    // the vowel of their present ending: "gelir", "durur" and "ölür" stand against "seçer",
    // "döner" and "güler", and exchanging the endings gives the false words "geler", "durar",
    // "öler", "seçir", "dönür" and "gülür". A new pair is best made in the same way, with the
    // false form next to the right one.
    for (auto& [right, wrong] : cases) {
        EXPECT_THAT(MissingWords(list, right), testing::IsEmpty());
        // The past ending shows why the false words matter. After a voiceless consonant it begins
        // with "t", as in "koştu", so "koşdu" is wrong. "koşti" has the right consonant, but its
        // vowel doesn't match that of the stem. Both have to be refused, since either part of the
        // rule can fail alone.
        EXPECT_THAT(AcceptedWords(list, wrong), testing::IsEmpty());
    }
}

// Tries two single words, one that must be in the list and one that must not be. They are short
// and unusual, so they show whether changes to single words arrive in the finished list, whatever
// happens to the bulk of the words.
TEST(WordLists, SingleShortWordsCanBeAddedAndLeftOut) {
    // Goes through ReadDawgFile in place of GameList, so the result says nothing about the list
    // with which the game is played. The tests of the move generator get their English words from
    // the same function.
    const Dawg list(ReadDawgFile({GameLocale::English_US}), GameLocale::English_US);  // a list for tests
    EXPECT_THAT(MissingWords(list, "ozz"), testing::IsEmpty());
    EXPECT_THAT(AcceptedWords(list, "zuz"), testing::IsEmpty());
}

// Here even one accepted word is a failure, unlike in the first test with its tolerance of one in
// a hundred. The check covers exactly the words in the table and doesn't search the lists for
// others.
TEST(WordLists, HaveNoSlurs) {
    using enum GameLocale;
    // A lookup compares whole words, so singular and plural are separate entries, and refusing one
    // doesn't refuse the other. Whoever adds a word should add each form that has to stay out.
    const std::pair<GameLocale, const char*> cases[] = {
        {English_US, "kike kikes"},
        {English_GB, "wogs"},
        {German, "niggers negers"},
        {French, "youpin"},
        {Spanish, "sudaca"},
        {Italian, "terroni"},
    };
    for (auto [locale, slurs] : cases) {
        // The accepted words are shown if the test fails, and the locale tells from which list
        // they have to be removed.
        EXPECT_THAT(AcceptedWords(GameList({locale}), slurs), testing::IsEmpty()) << EnumName(locale);
    }
}

// Compares the files of definitions with the full word lists. It checks that the defined words can
// be laid, with a small tolerance, and that each definition is short enough for the screen. Both
// checks are made in one pass over the entries of a file.
TEST(WordLists, HaveAllWordsWithWrittenDefinitions) {
    static constexpr size_t MaxLength = 90;  // so that a definition needs at most two lines on the screen
    using enum GameLocale;
    // Pairs a word list with the base name of a file. There is a single file for English, and it
    // is compared with the list of English_NORVEX, not with the American or British one. The
    // locale also decides below whether a definition has to begin with a part of speech.
    const std::pair<GameLocale, const char*> files[] = {
        {English_NORVEX, "english"},
        {French, "french"},
        {German, "german"},
        {Italian, "italian"},
        {Portuguese, "portuguese"},
        {Spanish, "spanish"},
        {Turkish, "turkish"},
    };
    for (auto& [locale, name] : files) {
        const Dawg list = GameList({locale});
        // This path is relative, unlike that of the word lists, which are found beside the
        // program. So the test has to be started in the folder that contains "content/server", or
        // the file isn't found.
        const auto file = ReadFile(Concat("content/server/definitions/", name, ".json"));
        // The file is one JSON object with the words as keys and their definitions as values.
        const auto definitions = FromJson<OrderedMap<Text, Text>>(AsChars(file.value()), true);
        // Collects the words for a single check after the loop, because a few of them are
        // tolerated. Their number times 100 may not exceed the number of definitions: 5,000
        // definitions allow 50 unknown words, and 99 allow none. Multiplying avoids the rounding
        // of a division.
        std::vector<Text> unknownWords;
        for (auto& [word, definition] : definitions) {
            // The keys have their ordinary spelling, so they are first converted to the spelling
            // on tiles. Without this step, words with accents would count as unknown in languages
            // whose tiles have none. The original spelling goes into the message, as it is the one
            // to search for in the file.
            if (!HasWord(list, SpellWithTiles(locale, word))) unknownWords.push_back(word);
            // This comes after the lookup on purpose of the count: a word with an empty definition
            // must still be in the list, but it has no text to measure. It also has to come before
            // the search for the part of speech, which an empty text doesn't have.
            if (definition.Empty()) continue;  // the game says nothing about this word
            // English definitions begin with the part of speech, which has its own place.
            const size_t start = locale == English_NORVEX ? definition.View().find(": ") : 0;
            // An English definition without ": " gives npos, and substr would throw for such a
            // start. The assertion ends the whole test at this word, so later words and languages
            // aren't checked until it is corrected. For the other languages, the start is 0 and
            // the assertion holds.
            ASSERT_NE(start, std::string::npos) << word << " has no part of speech";
            // Counts code points and not bytes, since letters such as "ü" or "ş" take two bytes in
            // UTF-8. The English text is measured from the colon on: in "noun: a small dog", the
            // start is 4, and the colon and the space add 2 to the 11 characters of the text,
            // which makes 13.
            EXPECT_LE(CodePoints(definition.View().substr(start)).size(), MaxLength) << name << ": " << word;
        }
        // Other releases of Debian have other dictionaries, which lack some of the words.
        EXPECT_LE(unknownWords.size() * 100, definitions.Count()) << name << ": " << Join(unknownWords, " ");
    }
}

// Without a list of familiar words, the daily puzzle would ask for rare ones.
TEST(WordLists, AllKindsOfEnglishHaveFamiliarWords) {
    using enum GameLocale;
    // Goes through the three kinds of English, as the table of languages has only the American
    // one.
    for (auto locale : {English_US, English_GB, English_NORVEX}) {
        // NearestDawgFile turns the wanted locale and type into the file that is opened. The next
        // test names its files directly and so depends on each kind of English having its own
        // lists.
        const Dawg list = GameList(NearestDawgFile({locale, DawgType::Familiar}));
        // Two of the plainest words. If they are absent, the list is empty, damaged or of the
        // wrong kind, and there is no need to look at finer differences.
        EXPECT_THAT(MissingWords(list, "house tree"), testing::IsEmpty()) << EnumName(locale);
        // These are real but rare words: "celli" is a plural of "cello", "shoon" is an old plural
        // of "shoe", and "mete" is mostly seen in "mete out". A list that accepts them is too
        // large to be one of familiar words, so this check also notices if the full list is used
        // in its place.
        EXPECT_THAT(AcceptedWords(list, "calk celli mete shoon"), testing::IsEmpty()) << EnumName(locale);
    }
}

// Players can lay these words, but puzzles, hints and most computer players must not.
TEST(WordLists, ShorterListsLackWordsOfOtherCountriesAndFormsThatNobodyUses) {
    using enum GameLocale;
    // One kind of English with two strings of words. The known ones must be in both shorter lists.
    // The unknown ones must be in the full list and in neither of the shorter ones.
    struct Case {
        GameLocale locale;
        const char *known, *unknown;
    };
    // The rows mirror each other. "lorry" and "petrol" are British, "diaper" and "faucet" are
    // American, and each is unknown on the other side, while "fridge" is known on both. The third
    // kind knows "lorry" as well as "diaper", so just the odd form "hided" is left for it to
    // refuse.
    const Case cases[] = {
        {English_US, "fridge diaper", "lorry petrol hided"},
        {English_GB, "fridge lorry", "diaper faucet hided"},
        {English_NORVEX, "lorry diaper", "hided"},
    };
    for (auto& [locale, known, unknown] : cases) {
        // Without this check, the refusal below would prove little: a word that isn't in the full
        // list either would pass it without any sorting of the words. So the unknown words must be
        // playable first.
        EXPECT_THAT(MissingWords(GameList({locale}), unknown), testing::IsEmpty()) << EnumName(locale);
        // Both shorter lists have to meet the same demands, so a word that is fit for one but not
        // for the other can't stand in this table.
        for (auto type : {DawgType::Common, DawgType::Familiar}) {
            const Dawg list = GameList({locale, type});
            // Keeps the sorting from going too far. A shorter list that drops everyday words of
            // its own country would still pass the check for unknown words, but it fails here.
            EXPECT_THAT(MissingWords(list, known), testing::IsEmpty()) << EnumName(locale);
            EXPECT_THAT(AcceptedWords(list, unknown), testing::IsEmpty()) << EnumName(locale);
        }
    }
}

// Weak opponents and the daily puzzle use the shorter lists. The game must accept all words in them.
TEST(WordLists, CommonWordsAreInTheFullLists) {
    // Uses only the locales of the table, not its words, since here the lists are compared with
    // each other.
    for (auto& language : Languages) {
        const Dawg list = GameList({language.locale});
        // Counts the words by type for the two checks after the loops. A type that isn't there yet
        // starts at 0 when it is first used, so a list without words leads to 0 and fails the
        // check of size.
        std::map<DawgType, int> counts;
        for (auto type : {DawgType::Common, DawgType::Familiar}) {
            // The shorter list is a temporary object that lives until the end of this statement,
            // so it is still there while its words are handed to the function. The full list stays
            // in a variable outside the loop, because both shorter lists are compared with it.
            GameList(NearestDawgFile({language.locale, type})).GetAllWords([&](auto& word) {
                // The word comes from a list of the same language and already has the form in
                // which lists store words. So it is looked up directly, without the conversion
                // that the helper HasWord makes. Each word that the full list lacks is reported on
                // its own, and the loop goes on.
                EXPECT_TRUE(list.HasWord(word)) << EnumName(language.locale) << ": " << word;
                ++counts[type];
                // Asks for the next word. The whole list has to be visited, both to compare each
                // word and to get the true counts.
                return true;
            });
        }
        // The comparison above would also succeed if hardly any words were visited, so the size is
        // checked separately. Together with the next check, this sets a lower limit for both
        // lists: with 6,000 familiar words, there must be more than 12,000 common ones.
        EXPECT_GT(counts[DawgType::Familiar], 5000);
        // The opponent "Hard" knows the common words. If there were as few of them as familiar words, it
        // would be too weak.
        EXPECT_GT(counts[DawgType::Common], 2 * counts[DawgType::Familiar]) << EnumName(language.locale);
    }
}

}
