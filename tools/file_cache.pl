# Keeps files that the build has made, so that each is made only once on this machine, for all presets and all
# copies of the repository.
use strict;
use warnings;
use Digest::SHA qw(sha1_hex);
use File::Basename qw(dirname);
use File::Copy qw(copy);
use File::Glob qw(bsd_glob);
use File::Path qw(make_path);

sub content {
    my ($file) = @_;
    open my $in, '<:raw', $file or die "$file: $!\n";
    local $/;
    return <$in> // '';
}

# keep(FILE, [BYTES, ...], MAKE)
#
# Writes FILE, which is made from BYTES. If there is no such file from before, MAKE->(PATH) must make it at
# PATH.
sub keep {
    my ($file, $bytes, $make) = @_;
    my $cache = ($ENV{XDG_CACHE_HOME} || "$ENV{HOME}/.cache") . '/lexaro/.archives';
    my $kept = "$cache/" . sha1_hex(map { length($_) . " $_" } @$bytes);
    make_path($cache, dirname($file));
    if (!-s $kept) {    # after a power cut, it may be empty
        # At one file in sixteen, delete what is older than 30 days.
        unlink grep { ((-M $_) // 0) > 30 } bsd_glob("$cache/*") if $kept =~ /0$/;
        $make->("$kept.$$");
        rename "$kept.$$", $kept or die "$kept: $!\n";
    }
    unlink $file;
    copy($kept, $file) or die "$file: $!\n";
}

1;
