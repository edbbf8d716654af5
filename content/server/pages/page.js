// A page has a section for each language, and shows only one of them: the language in the link
// (terms.html#de-de), or else that of the browser.
const sections = [...document.querySelectorAll("section")];
const find = (language) => sections.find((section) => language && section.lang === language.slice(0, 2));
const shown = find(location.hash.slice(1)) || find(navigator.language) || sections[0];
for (const section of sections) section.hidden = section !== shown;
document.documentElement.lang = shown.lang;
document.title = `${shown.querySelector("h1").textContent} · Lexaro`;
for (const link of shown.querySelectorAll("a")) link.hash = shown.lang;
