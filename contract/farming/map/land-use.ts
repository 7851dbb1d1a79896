/**
 * Keeps the fixed table of land uses, with a label in two languages and a colour for each, and
 * guesses a use from free text. The rows become objects once, at load, and `landUse` finds them by
 * key. `guessUse` runs texts against an ordered list of patterns and returns a key that `landUse`
 * can look up. Both orders carry meaning: the table's sets the order of lists and folders, and
 * that of the patterns decides between several matches.
 */
type Use = readonly [key: string, english: string, swahili: string, color: string];

/**
 * Stands apart from the table because `landUse` falls back on it too.
 */
const OTHER: Use = ['other', 'Other', 'Nyingine', '#78909c'];

/**
 * Zones carry these keys in `useType`, `isParcel` compares with 'parcel' by name, and the keys of
 * `USE_HINTS` must match them. A key renamed only here would turn its zones into "Other".
 */
const USES: Use[] = [
  ['cultivation', 'Cultivation / cereal', 'Kilimo / nafaka', '#e0b84a'],
  ['cleared', 'Cleared / open land', 'Ardhi iliyosafishwa', '#fdd835'],
  ['pasture', 'Pasture', 'Malisho', '#9ccc65'],
  ['fodder', 'Fodder / hay / browse', 'Malisho / nyasi', '#b5c75a'],
  ['vegetables', 'Vegetables / core plots', 'Mboga / mashamba ya msingi', '#4caf50'],
  ['orchard', 'Orchards / papaya', 'Bustani za miti / mipapai', '#1b8a4b'],
  ['banana', 'Banana strip', 'Migomba', '#cddc39'],
  ['forest', 'Woodlot / trees', 'Msitu / miti', '#2e7d4f'],
  ['bush', 'Bush / woodland', 'Kichaka', '#8d8d8d'],
  ['conservation', 'Riparian / conservation buffer', 'Hifadhi / ukanda wa mto', '#90caf9'],
  ['water', 'Water / pond / pan', 'Maji / bwawa', '#1e88e5'],
  ['irrigation', 'Irrigation', 'Umwagiliaji', '#00acc1'],
  ['utilities', 'Water tanks & solar', 'Matangi na sola', '#1565c0'],
  ['buildings', 'Buildings & yard', 'Majengo na uwanja', '#d32f2f'],
  ['poultry', 'Poultry', 'Kuku', '#fb8c00'],
  ['livestock', 'Livestock / goat boma', 'Mifugo / boma', '#7e57c2'],
  ['compost', 'Compost / BSF', 'Mboji', '#6a3d9a'],
  ['apiary', 'Apiaries (bees)', 'Nyuki', '#ffc107'],
  ['roads', 'Roads / tracks', 'Barabara', '#f59e0b'],
  ['fallow', 'Fallow', 'Pumziko', '#d4a373'],
  ['nursery', 'Nursery', 'Kitalu', '#ab47bc'],
  ['pending', 'Pending (decision awaited)', 'Inasubiri uamuzi', '#b39ddb'],
  ['parcel', 'Title parcel (CCRO)', 'Kipande cha hati (CCRO)', '#00bcd4'],
  OTHER,
];

const describe = ([key, english, swahili, color]: Use) => ({ key, english, swahili, color });

/** In the order of the layer list and of an export's folders. */
export const USE_TYPES = USES.map(describe);
/**
 * The key type admits undefined so that `landUse` can look up a missing use without a check of its
 * own.
 */
const USE_BY_KEY = new Map<string | undefined, ReturnType<typeof describe>>(USE_TYPES.map((use) => [use.key, use]));

/**
 * Never undefined: 'quarry', or no key at all, gives the entry "Other", whose key is 'other'.
 * Callers that group should therefore use the key of the result, not the one they passed in. The
 * fallback is a new object each time, so compare keys and not objects.
 */
export const landUse = (key: string | undefined) => USE_BY_KEY.get(key) ?? describe(OTHER);

/** From the most specific to the most general: "HQ test pond" is water, and "cleared field" is cleared. */
const USE_HINTS = Object.entries({
  pending: /\bpending\b|awaiting decision|on hold/i,
  apiary: /\b(apiar\w*|beehives?|bees?|nyuki)\b/i,
  poultry: /\b(poultry|chickens?|kuku|brooder|hen house)\b/i,
  livestock: /\b(goats?|boma|cattle|livestock|mbuzi|ng'ombe|kraal)\b/i,
  compost: /\b(compost|bsf|black soldier|mboji)\b/i,
  banana: /\b(bananas?|ndizi|migomba)\b/i,
  orchard: /\b(orchards?|avocados?|mango(es)?|citrus|papayas?|mapapai|parachichi|embe)\b/i,
  vegetables: /\b(veg|vegetables?|mboga|watermelon|sweet potato|tomato(es)?|core\s+(field\s+)?plots?)\b/i,
  fodder: /\b(juncao|fodder|napier|hay|browse|lucerne|nyasi)\b/i,
  utilities: /\b(tanks?|solar|header|pump house)\b/i,
  water:
    /\b(water|dam|pond|pan|river|lake|stream|reservoir|borehole|well|gull(y|ies)|drainage|(ma)?korongo|maji|bwawa|mto|ziwa|kisima)\b/i,
  irrigation: /\b(irrigat\w*|canal|furrow|drip|pivot|umwagiliaji|mfereji)\b/i,
  conservation: /\b(riparian|conservation|buffer|reserve|wetland|hifadhi|kinamasi)\b/i,
  forest: /\b(forest|woodlot|woodland|trees?|msitu|miti)\b/i,
  bush: /\b(bush|kichaka|thicket)\b/i,
  cleared: /\b(cleared|clearing|imesafishwa|iliyosafishwa|uwazi|(open|bare)\s+land)\b/i,
  parcel: /\b(ccro|certificates?|parcels?|kiwanja|viwanja|title\s*deeds?|hati(\s*miliki)?)\b|\b\d{2}[a-z]{3}\/\d{5,}/i,
  buildings:
    /\b(buildings?|hq|compound|houses?|store|warehouse|office|camp|barn|shed|quarters|rooms?|latrine|kitchen|(ma)?jengo|nyumba|ghala|stoo|ofisi|kambi)\b/i,
  roads: /\b(road|track|access|driveway|barabara|njia)\b/i,
  pasture: /\b(pasture|grazing|paddock|rangeland|grass|malisho)\b/i,
  nursery: /\b(nursery|seedlings?|kitalu|miche)\b/i,
  fallow: /\b(fallow|idle|unused|pumziko|pori)\b/i,
  cultivation:
    /\b(cereal|cultivat\w*|crops?|fields?|blocks?|maize|beans?|rice|sunflower|sesame|soya|cashew|mahindi|maharage|mpunga|alizeti|ufuta|kilimo)\b/i,
});

/** The first text that hints at anything decides. */
export function guessUse(...texts: string[]): string {
  // The order of the texts outranks that of the patterns: 'store' before 'pond' gives 'buildings',
  // though water is tested earlier within one text. A text without a match yields undefined and is
  // passed over, so callers should put the most telling text first. No text, or no match, gives
  // 'other'.
  return texts.map((text) => USE_HINTS.find(([, hint]) => hint.test(text))?.[0]).find(Boolean) ?? 'other';
}
