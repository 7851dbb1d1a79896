/*
 * Loads the lists of places for each level of an address and turns them into options for
 * suggestion fields. The load functions hand the names above them and a request to placesBelow,
 * which answers from the known map where it can and otherwise runs the request and keeps its
 * result. knownWardOptions makes no request: it gathers wards from records that the caller passes
 * in, and they do not enter the map.
 */
import type { NamedPlace } from '#contract/microfinance/clients/place-requests.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import { mapResult, type Result, succeed } from '#core/requests/request.ts';
import type { Option } from '#ui/form/options/options.ts';

/**
 * The postcode comes with regions, districts and wards, hasVitongoji with streets. Both are
 * missing on options made from plain names.
 */
export interface PlaceOption extends Option {
  postcode?: string | undefined;
  hasVitongoji?: boolean | undefined;
}

type Places = Promise<Result<PlaceOption[]>>;

const reference = createModuleData();
const known = new Map<string, PlaceOption[]>();

/** The reference is the same for every company and does not change, so each list is read once. */
async function placesBelow(above: string[], read: () => Places): Places {
  // A blank name above gives an empty list without a request. The regions pass no names at all, so
  // this does not stop them.
  if (above.some((name) => !name)) return succeed([]);
  // The number of names keeps the levels apart: '' holds the regions, 'arusha' the districts of
  // Arusha, and 'arusha|meru' the wards of Meru.
  const key = above.join('|').toLowerCase();
  const kept = known.get(key);
  if (kept) return succeed(kept);
  const result = await read();
  // A failure is not kept, so the next call asks again.
  if (result.ok) known.set(key, result.data);
  return result;
}

/**
 * Value and label are the same cleaned name, so what is stored matches what was shown: ' Dar  es
 * Salaam ' becomes 'Dar es Salaam'.
 */
function named(name: string): Option {
  const cleaned = name.trim().replaceAll(/\s+/g, ' ');
  return { value: cleaned, label: cleaned };
}

async function withPostcodes(reply: Promise<Result<NamedPlace[]>>): Places {
  return mapResult(await reply, (places) =>
    places.map(({ name, postcode }) => ({ ...named(name), sub: postcode && `Postcode ${postcode}`, postcode })),
  );
}

export function loadRegions(): Places {
  return placesBelow([], () => withPostcodes(reference.rows('GET /mf/reference/regions', 'regions?')));
}

export function loadDistricts(region: string): Places {
  return placesBelow([region], () =>
    withPostcodes(reference.rows('GET /mf/reference/districts', 'districts?', { query: { region } })),
  );
}

export function loadWards(region: string, district: string): Places {
  return placesBelow([region, district], () =>
    withPostcodes(reference.rows('GET /mf/reference/wards', 'wards?', { query: { region, district } })),
  );
}

export function loadStreets(region: string, district: string, ward: string): Places {
  const query = { region, district, ward };
  return placesBelow([region, district, ward], async () =>
    mapResult(await reference.rows('GET /mf/reference/streets', 'streets?', { query }), (streets) =>
      streets.map(({ name, hasVitongoji }) => ({
        ...named(name),
        sub: hasVitongoji ? 'has vitongoji' : '',
        hasVitongoji,
      })),
    ),
  );
}

export function loadVitongoji(region: string, district: string, ward: string, street: string): Places {
  const query = { region, district, ward, street };
  // The names arrive here as plain strings, so they need no more than cleaning.
  return placesBelow([region, district, ward, street], async () =>
    mapResult(await reference.rows('GET /mf/reference/vitongoji', 'vitongoji?', { query }), (names) =>
      names.map(named),
    ),
  );
}

export type RecordedPlace = { [Level in 'region' | 'district' | 'ward']?: string | null };

/** The wards that records already name in a district, each once, spelt as on the first of them. */
export function knownWardOptions(records: readonly RecordedPlace[], region: string, district: string): Option[] {
  // A blank region or district matches every record. Otherwise a record that lacks the name is
  // left out, and case does not matter.
  const isIn = (wanted: string, name?: string | null) => !wanted || name?.toLowerCase() === wanted.toLowerCase();
  const wards = new Map<string, Option>();
  for (const record of records) {
    const ward = record.ward?.trim();
    // Only accepted wards enter the map, so a ward of the same name in another district, met
    // earlier, does not hide the one that is wanted.
    if (!ward || wards.has(ward.toLowerCase())) continue;
    if (!isIn(region, record.region) || !isIn(district, record.district)) continue;
    // The line below the label names the place, such as 'Meru, Arusha', and leaves out a part that
    // the record lacks.
    wards.set(ward.toLowerCase(), { ...named(ward), sub: [record.district, record.region].filter(Boolean).join(', ') });
  }
  return [...wards.values()].sort((first, second) => first.label.localeCompare(second.label));
}
