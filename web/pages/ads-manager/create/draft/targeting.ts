/*
 * Turns the places, interests, keywords and placements of a draft into the targeting that each
 * platform is sent, and keeps those choices suited to the ticked platforms. Places for all
 * platforms share the one list `geo`, and `reaches` decides on each reading which of them a
 * platform can use. The functions that answer a `DraftChange` leave the draft itself alone, so the
 * caller must apply the result. `targetingFor` is the way out: it adds age and gender to what
 * `platformTargeting` builds.
 */
import type { TargetingInput } from '#contract/ads-manager/creation.ts';
import type { GeoResult } from '#contract/ads-manager/targeting-requests.ts';
import { lang } from '#core/language.ts';
import { CITY_RADIUS_KM, placeKind } from '../../omni/geo-chips.ts';
import type { DraftChange, LoadedDraft, LocationChip } from './draft.ts';
import { distinct, isPooled, onlyPlatform, platformsOf } from './targets.ts';

const LONGEST_KEYWORD = 80;
const GOOGLE_PLACE = 'geoTargetConstants/';
const TANZANIA: LocationChip = { type: 'country', key: 'TZ', name: 'Tanzania', countryCode: 'TZ' };
/**
 * LinkedIn takes only places with its own keys, so the default country needs a second chip.
 */
const TANZANIA_ON_LINKEDIN: LocationChip = { type: 'linkedin', key: 'urn:li:geo:104604145', name: 'Tanzania' };

/**
 * Publisher and position identify a placement only together: 'story' occurs under three
 * publishers.
 */
export const metaPlacements = () => [
  { publisher: 'facebook', position: 'feed', label: lang('Facebook feed', 'Mlisho wa Facebook') },
  { publisher: 'facebook', position: 'marketplace', label: 'Facebook Marketplace' },
  { publisher: 'facebook', position: 'story', label: 'Facebook Stories' },
  { publisher: 'facebook', position: 'facebook_reels', label: 'Facebook Reels' },
  { publisher: 'instagram', position: 'stream', label: lang('Instagram feed', 'Mlisho wa Instagram') },
  { publisher: 'instagram', position: 'story', label: 'Instagram Stories' },
  { publisher: 'instagram', position: 'reels', label: 'Instagram Reels' },
  { publisher: 'messenger', position: 'story', label: 'Messenger Stories' },
];

/** A place below a country goes only to the platform whose catalogue it came from. */
export function locationChip(platform: string, place: GeoResult): LocationChip | undefined {
  // A place of no usable kind gives no chip, and the caller must allow for that.
  const kind = placeKind(place);
  if (!kind) return undefined;
  // A country picked for Google or X keeps the type 'country' and serves Meta as well. A city
  // picked for Google gets the type 'google', one for X 'place', and anything for LinkedIn
  // 'linkedin'.
  const isShared = platform === 'meta' || (kind === 'country' && platform !== 'linkedin');
  const ownKind = platform === 'x' ? 'place' : platform;
  return { type: isShared ? kind : ownKind, key: place.key, name: place.name, countryCode: place.countryCode };
}

function reaches(platform: string, { type, key }: LocationChip): boolean {
  // This must stand before the country rule, or a country without a LinkedIn key would be counted
  // as a LinkedIn place.
  if (platform === 'linkedin') return key.startsWith('urn:li:');
  if (type === 'country') return true;
  if (platform === 'google') return key.startsWith(GOOGLE_PLACE);
  return platform === 'x' ? type === 'place' : type === 'region' || type === 'city';
}

export const placesFor = ({ geo }: LoadedDraft, platform: string) => geo.filter((chip) => reaches(platform, chip));

export function platformsWithoutLocation(draft: LoadedDraft): string[] {
  return platformsOf(draft).filter((platform) => placesFor(draft, platform).length === 0);
}

/** Tanzania, until the user has chosen otherwise. */
export function withDefaultLocations(draft: LoadedDraft): DraftChange {
  // `every` is true for an empty list, so a draft without places also gets the default.
  const isUntouched = draft.geo.every(({ key }) => key === TANZANIA.key || key === TANZANIA_ON_LINKEDIN.key);
  if (!isUntouched) return {};
  const platforms = platformsOf(draft);
  const onLinkedIn = platforms.includes('linkedin') ? [TANZANIA_ON_LINKEDIN] : [];
  // LinkedIn alone gets just its own chip, Meta with LinkedIn gets both, and no platform at all
  // gets the general one.
  return { geo: platforms.length === 1 && onLinkedIn.length === 1 ? onLinkedIn : [TANZANIA, ...onLinkedIn] };
}

/** Each platform numbers its interests and languages in its own way, and X has one match type. */
export function withoutForeignTargeting(draft: LoadedDraft): DraftChange {
  const platform = onlyPlatform(draft);
  // `catalogue` names the platform that the lists belong to. A pool changes nothing, so going from
  // Meta to a pool and back keeps the interests, while going from Meta to Google clears them.
  if (!platform || platform === draft.catalogue) return {};
  const keywords = draft.keywords.map(({ text, matchType }) => ({
    text,
    matchType: platform === 'x' ? 'broad' : matchType,
  }));
  return { catalogue: platform, interests: [], locales: [], keywords };
}

export function addKeywords(draft: LoadedDraft, typed: string): DraftChange {
  const matchType = onlyPlatform(draft) === 'x' ? 'broad' : draft.kwMatch;
  // A copy, so that the pushes below do not alter the draft.
  const keywords = [...draft.keywords];
  for (const piece of typed.split(',')) {
    // Cut before the comparison, so two long keywords that share their first 80 characters count
    // as one.
    const text = piece.trim().slice(0, LONGEST_KEYWORD);
    // Looks through the growing list, so repeats within one entry go too: "shoes, Shoes, boots"
    // adds two.
    const isKnown = keywords.some((keyword) => keyword.text.toLowerCase() === text.toLowerCase());
    if (text && !isKnown) keywords.push({ text, matchType });
  }
  return { keywords };
}

/** Those of an earlier brief go, and what was typed stays. */
export function takeKeywords(draft: LoadedDraft, offered: string[]): DraftChange {
  if (offered.length === 0) return {};
  const typed = draft.keywords.filter(({ text }) => !draft.aiKeywords.includes(text));
  const { keywords = [] } = addKeywords({ ...draft, keywords: typed }, offered.join(','));
  // Relies on `addKeywords` appending after the typed ones. With "shoes" typed and "shoes,
  // sandals" offered, only "sandals" is recorded as the AI's, and only that goes with the next
  // offer.
  return { keywords, aiKeywords: keywords.slice(typed.length).map(({ text }) => text) };
}

const ifAny = <Item>(items: Item[]) => (items.length > 0 ? items : undefined);

function platformTargeting(draft: LoadedDraft, platform: string): TargetingInput {
  const chips = placesFor(draft, platform);
  const ofType = (wanted: string) => chips.filter(({ type }) => type === wanted);
  // A chip from another catalogue may carry its own key, so the country code is preferred, and one
  // country never appears twice.
  const countries = distinct(ofType('country').map(({ countryCode, key }) => countryCode || key));
  // Countries travel separately as codes, except on LinkedIn, where they go among the locations.
  const ownPlaces = chips.filter(({ type }) => platform === 'linkedin' || type !== 'country');
  const locations = ownPlaces.map(({ key, name }) => ({ id: key, name }));
  const interests = draft.interests.map(({ id, name }) => ({ id, name }));
  const [locales, keywords] = [ifAny(draft.locales), ifAny(draft.keywords)];

  switch (platform) {
    case 'meta':
      // Interests are sent both as bare ids and with their names. Positions go along only in
      // manual mode, so a choice left from before has no effect.
      return {
        geoLocations: countries,
        geoSpec: {
          countries,
          regions: ofType('region').map(({ key, name, countryCode }) => ({ key, name, countryCode })),
          cities: ofType('city').map(({ key, name, countryCode }) => ({
            key,
            name,
            countryCode,
            radiusKm: CITY_RADIUS_KM,
          })),
        },
        advantageAudience: draft.auto,
        includeAudienceIds: ifAny(draft.audIds),
        interests: ifAny(interests.map(({ id }) => id)),
        interestNames: ifAny(interests),
        locales,
        ...(draft.placementMode === 'manual' && { placementMode: 'manual', positions: draft.positions }),
      };
    case 'google': {
      // A country with a Google key is listed here besides its code. The default Tanzania chip has
      // no such key and goes as "TZ" alone.
      const known = chips.filter(({ key }) => key.startsWith(GOOGLE_PLACE));
      const regions = known.map(({ key, name }) => ({ key, name }));
      return { geoLocations: countries, geoSpec: { countries, regions }, locales, keywords };
    }
    case 'x':
      return {
        geoLocations: countries,
        facets: { locations, ...(ifAny(interests) && { interests }) },
        keywords,
        locales,
      };
    case 'linkedin':
      // Facets without a choice are left out altogether.
      return {
        facets: { locations, ...Object.fromEntries(Object.entries(draft.facets).filter(([, items]) => ifAny(items))) },
      };
    default:
      return {};
  }
}

/** A pool sends only what all platforms share. */
export function targetingFor(draft: LoadedDraft, platform: string): TargetingInput {
  // Works on a copy, so the draft keeps these choices for when it is no longer a pool. Places,
  // age, gender and saved audiences are not blanked.
  const shared: LoadedDraft = {
    ...draft,
    interests: [],
    locales: [],
    keywords: [],
    facets: {},
    placementMode: 'automatic',
  };
  return {
    ageMin: draft.ageMin || 18,
    ageMax: draft.ageMax || 65,
    genders: [draft.gender || 'all'],
    ...platformTargeting(isPooled(draft) ? shared : draft, platform),
  };
}
