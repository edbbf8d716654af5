#!/usr/bin/env python3
"""Writes src/base/unicode_table.inc from Python's Unicode data: the classes of characters, pairs of upper and lower
case, and lower-case letters without their accents."""
import os, sys, unicodedata

LAST = 0x110000
CLASSES = {'L': 1, 'N': 3, 'M': 4, 'P': 5, 'S': 6}  # CharClass; Nd is 2, white space 7


def class_of(code):
    char = chr(code)
    if char.isspace() and not 0x1C <= code <= 0x1F:
        return 7
    category = unicodedata.category(char)
    return 2 if category == 'Nd' else CLASSES.get(category[0], 0)


def upper(code):
    to = chr(code).upper()
    return ord(to) if len(to) == 1 else code


def lower(code):
    to = chr(code).lower()
    return ord(to) if len(to) == 1 else 0x69 if code == 0x130 else code


def case_runs(change):
    """Lists runs of characters as (first, last, step, difference). They are one or two apart, and changing their
    case adds the same difference to each."""
    runs = []
    for code in range(LAST):
        difference = change(code) - code
        if not difference:
            continue
        if runs and runs[-1][3] == difference:
            first, last, step, _ = runs[-1]
            if code - last in (1, 2) and (first == last or code - last == step):
                runs[-1] = (first, code, code - last, difference)
                continue
        runs.append((code, code, 1, difference))
    return runs


def base_letters():
    """Yields lower-case letters with accents, each with its letter without them, up to Greek Extended."""
    for code in range(0xE0, 0x2000):
        parts = unicodedata.normalize('NFD', chr(code))
        accented = len(parts) > 1 and all(unicodedata.category(part) == 'Mn' for part in parts[1:])
        if accented and unicodedata.category(chr(code)) == 'Ll' and code != 0x439:  # й counts as a letter of its own
            yield code, ord(parts[0])


def rows(items):
    line = '   '
    for item in items:
        if len(line) + len(item) > 118:
            yield line
            line = '   '
        line += ' ' + item + ','
    yield line


starts, last = [], None
for code in range(LAST):
    kind = class_of(code)
    if kind != last:
        starts.append(f'{code:#x}{kind}')  # the class is the last digit
        last = kind

out = [f'// Written by tools/unicode_table.py from Unicode {unicodedata.unidata_version}.']
out += ['static constexpr uint32_t classStarts[] = {  // where a range begins, with its class as the last digit', *rows(starts), '};']
for name, change in ('upperRuns', upper), ('lowerRuns', lower):
    runs = ('{%#x, %#x, %d, %d}' % run for run in case_runs(change))
    out += [f'static constexpr CaseRun {name}[] = {{', *rows(runs), '};']
out += ['static constexpr std::pair<uint16_t, uint16_t> accented[] = {', *rows('{%#x, %#x}' % pair for pair in base_letters()), '};']
target = os.path.join(os.path.dirname(sys.argv[0]), '../src/base/unicode_table.inc')
open(target, 'w').write('\n'.join(out) + '\n')
