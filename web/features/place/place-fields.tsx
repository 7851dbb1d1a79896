/*
 * Renders the chain of address fields from region down to kitongoji, with an optional postcode, as
 * suggestion fields that also accept typed names. levelProps gives every level its shared
 * behaviour: closed until the level above has a name, and reloaded when a name above changes.
 * While a name is being typed over, typedOver remembers the one it replaces; settle then compares
 * the two and, if they differ, lets emptyBelow clear what depended on the old name. Choosing a
 * ward also fills the postcode, and choosing a street decides the prompt for the kitongoji.
 */
import { useContext, useRef, useState } from 'preact/hooks';
import { plainLetters } from '#contract/search-text.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import type { Fields } from '#ui/form/field.ts';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { FieldModes } from '#ui/form/use-control.ts';
import {
  knownWardOptions,
  loadDistricts,
  loadRegions,
  loadStreets,
  loadVitongoji,
  loadWards,
  type PlaceOption,
  type RecordedPlace,
} from './place-lists.ts';

/**
 * Ordered from the widest to the narrowest. emptyBelow works by position in this list, and the
 * names taken from it below rely on the same order.
 */
const LEVELS = ['region', 'district', 'ward', 'village', 'kitongoji'] as const;
type Level = (typeof LEVELS)[number];

interface PlaceFieldsProps {
  fields: Fields<Record<Level, string>> & Partial<Fields<{ postcode: string }>>;
  /** Their wards are offered beside those of the reference. */
  recorded?: readonly RecordedPlace[] | undefined;
  required?: readonly Level[];
}

/** Region, district, ward, street and kitongoji. Each opens the next, and takes a name that its list lacks. */
export function PlaceFields({ fields, recorded = [], required = [] }: PlaceFieldsProps) {
  // Set when a street is chosen from its list. It changes only the wording of the kitongoji
  // prompt, not whether the field can be used.
  const [hasVitongoji, setHasVitongoji] = useState(false);
  const modes = useContext(FieldModes);
  const [region = '', district = '', ward = '', street = ''] = LEVELS.map((level) => fields[level].value.trim());
  const { postcode } = fields;

  // Changing the ward, at position 2, empties village, kitongoji and postcode. Changing the
  // village, at position 3, empties the kitongoji alone and keeps the postcode, which belongs to
  // the ward. The kitongoji itself leaves hasVitongoji as it is, because the street has not
  // changed.
  function emptyBelow(level: Level) {
    const depth = LEVELS.indexOf(level);
    for (const lower of LEVELS.slice(depth + 1)) fields[lower].value = '';
    if (postcode && depth <= LEVELS.indexOf('ward')) postcode.value = '';
    if (level !== 'kitongoji') setHasVitongoji(false);
  }

  /** The names in whose place others are being typed. A slip in one must not empty what lies below it. */
  const typedOver = useRef<Partial<Record<Level, string>>>({});

  // The remembered name is removed before the comparison, so settling twice for one edit does
  // nothing the second time. A level that was blank before the edit has no former name, and
  // nothing below it is emptied.
  function settle(level: Level) {
    const { [level]: former, ...others } = typedOver.current;
    typedOver.current = others;
    if (former && plainLetters(former) !== plainLetters(fields[level].value)) emptyBelow(level);
  }

  /** Keyed by the names above it, so that its list is read anew when they change. */
  function levelProps(level: Level, above: string[], closedPrompt = '', prompt = lang('Search…', 'Tafuta…')) {
    const before = fields[level].value;
    // The region has nothing above it, so at(-1) is undefined and it is never closed. A level that
    // already holds a name stays open even if the one above is blank, so that the name can still
    // be corrected.
    const isClosed = above.at(-1) === '' && !before;
    return {
      key: plainLetters([level, ...above].join('|')),
      field: fields[level],
      required: required.includes(level),
      disabled: isClosed,
      placeholder: isClosed ? closedPrompt : prompt,
      noMatch: lang('Not listed: the name is kept as typed.', 'Haipo kwenye orodha: jina litabaki ulivyoandika.'),
      // Keeps the name from before the first keystroke: typing over 'Ilala' passes through 'Ilal',
      // but 'Ilala' stays remembered until the field settles. A plain assignment would compare
      // with the last keystroke instead.
      onChange: () => void (typedOver.current[level] ??= before),
      onSettled: () => settle(level),
      onSelect: () => settle(level),
    };
  }

  async function loadAllWards() {
    return mapResult(await loadWards(region, district), (listed): PlaceOption[] => {
      // The names are compared without regard to case, and the reference's entry wins over a
      // recorded one because it can carry a postcode.
      const names = new Set(listed.map(({ label }) => label.toLowerCase()));
      const others = knownWardOptions(recorded, region, district);
      return [...listed, ...others.filter(({ label }) => !names.has(label.toLowerCase()))];
    });
  }

  // A field without a name, or without an entry in the modes, counts as optional.
  const isOptional = modes[fields.kitongoji.name ?? ''] !== 'required';
  const kitongojiPrompt =
    (hasVitongoji ? lang('Pick a kitongoji', 'Chagua kitongoji') : lang('Type kitongoji', 'Andika kitongoji')) +
    (isOptional ? lang(' (optional)', ' (si lazima)') : '');

  return (
    <>
      <SuggestField {...levelProps('region', [])} label={lang('Region', 'Mkoa')} load={loadRegions} />
      <SuggestField
        {...levelProps('district', [region], lang('Pick a region first...', 'Chagua mkoa kwanza...'))}
        label={lang('District', 'Wilaya')}
        load={() => loadDistricts(region)}
      />
      <SuggestField
        {...levelProps('ward', [region, district], lang('Pick a district first...', 'Chagua wilaya kwanza...'))}
        label={lang('Ward', 'Kata')}
        load={loadAllWards}
        onSelect={(chosen) => {
          // This handler replaces the one from levelProps, so it has to settle the level itself.
          // It does so first, because settling may empty the postcode that the next line fills.
          settle('ward');
          // A ward known only from records brings no postcode, so the field is then emptied and
          // does not keep that of another ward.
          if (postcode) postcode.value = chosen.postcode ?? '';
        }}
      />
      <SuggestField
        {...levelProps(
          'village',
          [region, district, ward],
          lang('Pick a ward first...', 'Chagua kata kwanza...'),
          lang('Search or type street...', 'Tafuta au andika mtaa...'),
        )}
        label={lang('Street or village', 'Mtaa au kijiji')}
        load={() => loadStreets(region, district, ward)}
        onSelect={(chosen) => {
          settle('village');
          // Has to follow settle, which may have reset this to false through emptyBelow.
          setHasVitongoji(Boolean(chosen.hasVitongoji));
        }}
      />
      <SuggestField
        {...levelProps(
          'kitongoji',
          [region, district, ward, street],
          lang('Pick a street first...', 'Chagua mtaa kwanza...'),
          kitongojiPrompt,
        )}
        label="Kitongoji"
        load={() => loadVitongoji(region, district, ward, street)}
      />
      {postcode && <TextField label={lang('Postcode', 'Postikodi')} inputMode="numeric" field={postcode} />}
    </>
  );
}
