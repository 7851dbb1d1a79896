/*
 * Holds the wording for goals, networks and budget types in English and Swahili, and says what a
 * goal turns into on each platform. objectiveLine looks the goal up in OBJECTIVE_MAP and puts the
 * platform's own terms into one line for display. Google has no entry in that table: its line is
 * made of the chosen networks and a way of bidding.
 */
import { capitalise } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { vocabulary } from '#ui/vocabulary.ts';

export const goals = vocabulary({
  traffic: ['Website visits', 'Watembeleaji wa tovuti'],
  leads: ['Leads', 'Wateja watarajiwa'],
  sales: ['Sales', 'Mauzo'],
  engagement: ['Engagement', 'Mwitikio'],
  video_views: ['Video views', 'Kutazamwa kwa video'],
  awareness: ['Awareness', 'Kufahamika'],
});

export const goalHints = vocabulary({
  traffic: ['Open your website', 'Wafungue tovuti yako'],
  leads: ['Leave their contacts', 'Waache mawasiliano yao'],
  sales: ['Buy from you', 'Wanunue kwako'],
  engagement: ['Like, comment and share', 'Wapende na kusambaza'],
  video_views: ['Watch your video', 'Watazame video yako'],
  awareness: ['Remember your name', 'Wakumbuke jina lako'],
});

export const networks = vocabulary({
  search: ['Search', 'Utafutaji'],
  display: ['Display', 'Mabango'],
  demand_gen: ['Demand Gen', 'Demand Gen'],
  app: ['App', 'Programu'],
});

export const budgetTypes = vocabulary({ daily: ['Daily', 'Kila siku'], lifetime: ['Lifetime', 'Muda wote'] });

/**
 * Most terms are in lower case because they also stand inside "optimised for …"; objectiveLine
 * capitalises the one that opens the line. The two bidding terms stand alone after the dot and
 * carry their own capital.
 */
const platformTerms = vocabulary({
  traffic: ['traffic', 'watembeleaji'],
  leads: ['leads', 'wateja watarajiwa'],
  sales: ['sales', 'mauzo'],
  engagement: ['engagement', 'mwitikio'],
  awareness: ['awareness', 'kufahamika'],
  link_clicks: ['link clicks', 'mibofyo ya kiungo'],
  lead_forms: ['lead forms', 'fomu za wateja'],
  conversions: ['conversions', 'manunuzi'],
  post_engagement: ['post engagement', 'mwitikio wa chapisho'],
  video_views: ['video views', 'kutazamwa kwa video'],
  reach: ['reach', 'kufikia watu'],
  maximizeConversions: ['Maximise conversions', 'Manunuzi mengi zaidi'],
  targetSpend: ['Maximise clicks', 'Mibofyo mingi zaidi'],
});

type Objective = Partial<Record<string, { objective: string; optimization?: string }>>;

/**
 * The order of the arguments matters, as all four are plain strings: Meta's objective, what Meta
 * optimises for, then X and LinkedIn. Only Meta has an optimisation.
 */
function objectives(meta: string, optimization: string, x: string, linkedin: string): Objective {
  return { meta: { objective: meta, optimization }, x: { objective: x }, linkedin: { objective: linkedin } };
}

/**
 * Each value used here needs a term in platformTerms, which gives it its label.
 */
const OBJECTIVE_MAP: Partial<Record<string, Objective>> = {
  traffic: objectives('traffic', 'link_clicks', 'link_clicks', 'traffic'),
  leads: objectives('leads', 'lead_forms', 'link_clicks', 'leads'),
  sales: objectives('sales', 'conversions', 'conversions', 'conversions'),
  engagement: objectives('engagement', 'post_engagement', 'engagement', 'engagement'),
  video_views: objectives('engagement', 'video_views', 'video_views', 'video_views'),
  awareness: objectives('awareness', 'reach', 'reach', 'awareness'),
};

/** What a goal becomes on a platform; `channels` are Google's networks. */
export function objectiveLine(goal: string, platform: string, channels: readonly string[]): string {
  // Leads and sales bid for conversions, the other goals for clicks: leads on search and display
  // gives "Google Search + Display · Maximise conversions". A goal that is not in the table falls
  // through to the empty text below.
  if (platform === 'google' && OBJECTIVE_MAP[goal]) {
    const bidding = goal === 'leads' || goal === 'sales' ? 'maximizeConversions' : 'targetSpend';
    return `Google ${channels.map((channel) => networks.label(channel)).join(' + ')} · ${platformTerms.label(bidding)}`;
  }
  const entry = OBJECTIVE_MAP[goal]?.[platform];
  if (!entry) return '';
  const name = capitalise(platformTerms.label(entry.objective));
  // Traffic on Meta gives "Traffic · optimised for link clicks"; on X, which has no optimisation,
  // just "Link clicks".
  const aim = entry.optimization && platformTerms.label(entry.optimization);
  return aim ? `${name} · ${lang(`optimised for ${aim}`, `imelenga ${aim}`)}` : name;
}

/**
 * An unknown platform gets "Ad set", like Meta and LinkedIn.
 */
export function adSetWord(platform: string | undefined): string {
  const isGroup = platform === 'google' || platform === 'x';
  return isGroup ? lang('Ad group', 'Kundi la matangazo') : lang('Ad set', 'Seti ya matangazo');
}
