/*
 * Shapes the copy and keywords from the copy rules into whole proposals: a composed ad with its
 * set-up, ideas for a platform, audiences, and a campaign blueprint. Nothing is saved here.
 * applySetUp and applyBlueprint accept such set-ups and blueprints in a later request, so the
 * platform names, audience types, stage counts and ad set indexes used here have to be ones that
 * they understand.
 */
import type {
  Blueprint,
  ComposedAd,
  ComposeQuestion,
  PlatformIdeas,
  SetUpProposal,
} from '#contract/ads-manager/ai-requests.ts';
import type { AudienceProposal } from '#contract/ads-manager/audience.ts';
import type { CreatorPayload } from '#contract/ads-manager/omni.ts';
import { inBoth } from '#contract/both-languages.ts';
import { say } from '#server/platform/language.ts';
import { PLATFORM_PICTURES } from '../media/platform-pictures.ts';
import type { Account } from '../records.ts';
import { type CopyPrompt, researchKeywords, shortened, subjectWords, writeCopy } from './copy-rules.ts';

const INTERESTS = ['Small business', 'Online shopping', 'Mobile money'];

/**
 * setUpBody accepts a funnel of two to five stages, so a change here has to stay within that.
 */
const STAGES = [
  ['Saw the ad', 'Ameona tangazo'],
  ['Visited', 'Ametembelea'],
  ['Asked', 'Ameuliza'],
] as const;

/**
 * Audiences are proposed for each platform, the funnel and the rule just once. With meta and
 * google that makes three audiences: site visitors for both, and Page fans for meta alone.
 */
function proposeSetUp(platforms: string[], name: string): SetUpProposal {
  return {
    audiences: platforms.flatMap((platform) => [
      {
        platform,
        type: 'website',
        name: say([`${name}: site visitors`, `${name}: waliotembelea tovuti`]),
        why: inBoth(['Reach again those who looked and left.', 'Wafikie tena walioangalia kisha wakaondoka.']),
      },
      ...(platform === 'meta'
        ? [
            {
              platform,
              type: 'page',
              name: say([`${name}: Page fans`, `${name}: mashabiki wa ukurasa`]),
              why: inBoth(['They know you already.', 'Tayari wanakufahamu.']),
            },
          ]
        : []),
    ]),
    funnel: {
      name: say([`${name} funnel`, `Mfumo wa mauzo: ${name}`]),
      stages: STAGES.map((stage) => ({ name: say(stage) })),
    },
    rules: [
      {
        name: say(['Pause when few people click', 'Sitisha wakibofya wachache']),
        why: inBoth([
          'Proposes a pause when under 0.5% click for three days.',
          'Hupendekeza kusitisha ikiwa chini ya 0.5% wanabofya kwa siku tatu.',
        ]),
      },
    ],
  };
}

export function composeAd(
  question: Required<Pick<ComposeQuestion, 'targets' | 'links' | 'docNotes'>> & CopyPrompt,
): ComposedAd {
  const { targets, links, docNotes, businessName } = question;
  // Without a brief the page sends the company's name, which says less than a document.
  const typed = question.brief === businessName && docNotes.length > 0 ? [] : [question.brief];
  // The notes follow the typed brief on lines of their own. A line break ends a sentence for
  // writeCopy, so the headline comes from the typed brief if there is one, and otherwise from the
  // first note.
  const brief = [...typed, ...docNotes].join('\n');
  const variants = writeCopy({ ...question, brief });
  const [first] = variants;
  // Two targets on one platform share one piece of copy, so each platform is kept once.
  const platforms = [...new Set(targets.map(({ platform }) => platform))];
  const forGoogle = {
    headlines: variants.map(({ headline }) => headline),
    descriptions: variants.map(({ description }) => description),
    longHeadline: shortened(first?.primaryText ?? '', 90),
    businessName: shortened(businessName, 25),
  };
  // Someone who searches wants the very page; a feed suits the front door.
  const deepest = links.toSorted((one, other) => other.length - one.length)[0];
  // The longest link counts as the most exact. Of '/' and '/mabati/geji-28', google gets the
  // second and a feed the first. toSorted leaves links itself untouched, so links[0] is still the
  // one that was sent first.
  const linkFor = (platform: string) =>
    platform === 'google'
      ? {
          url: deepest ?? '',
          why: inBoth(['The most exact page suits a search.', 'Ukurasa mahususi zaidi unafaa utafutaji.']),
        }
      : {
          url: links[0] ?? '',
          why: inBoth(['Your main page suits a feed.', 'Ukurasa wako mkuu unafaa mitandao ya kijamii.']),
        };

  // Google gets the headlines and descriptions of all the versions, the other platforms the first
  // version alone. With a single link there is nothing to choose, so links stays empty. Negative
  // keywords are left out because this list is plain text and couldn't show that they exclude.
  return {
    ai: true,
    imageAi: true,
    copy: Object.fromEntries(platforms.map((platform) => [platform, platform === 'google' ? forGoogle : { ...first }])),
    links: links.length > 1 ? Object.fromEntries(platforms.map((platform) => [platform, linkFor(platform)])) : {},
    interests: INTERESTS,
    keywords: researchKeywords(brief).flatMap(({ text, isNegative }) => (isNegative ? [] : [text])),
    setup: proposeSetUp(platforms, first?.headline ?? businessName),
  };
}

export function platformIdeas({ platform, name }: Account, prompt: CopyPrompt): PlatformIdeas {
  const variants = writeCopy(prompt);
  const shared = { platform, accountName: name, headlines: variants.map(({ headline }) => headline) };
  // Google gets descriptions and no pictures; the other platforms get the longer primary texts
  // with pictures.
  return platform === 'google'
    ? { ...shared, descriptions: variants.map(({ description }) => description) }
    : { ...shared, texts: variants.map(({ primaryText }) => primaryText), images: PLATFORM_PICTURES };
}

export function proposeAudiences({ brief, brand }: CopyPrompt): AudienceProposal[] {
  // A brief without a usable word, such as one of numbers only, gives an empty topic, and a
  // general phrase takes its place in the names below.
  const topic = subjectWords(brief).slice(0, 2).join(' ') || say(['your offer', 'bidhaa zako']);
  const description =
    brand?.audience ||
    say([`Adults in the larger towns who follow ${topic}.`, `Watu wazima wa miji mikubwa wanaofuatilia ${topic}.`]);
  // Runs from cold to hot. The brand's own audience, when there is one, describes only the first,
  // since the other two are defined by what people did.
  return [
    {
      name: say([`Interested in ${topic}`, `Wanaopenda ${topic}`]),
      description,
      kind: 'saved_interest',
      funnelStage: 'cold',
      spec: { interests: INTERESTS },
    },
    {
      name: say(['Engaged in the last 30 days', 'Walioitikia siku 30 zilizopita']),
      description: inBoth(['They liked, commented or wrote to you.', 'Walipenda, walitoa maoni au walikuandikia.']),
      kind: 'custom_engagement',
      funnelStage: 'warm',
    },
    {
      name: say([`Bought ${topic} before`, `Waliowahi kununua ${topic}`]),
      description: inBoth(['Your own customers, from a list.', 'Wateja wako mwenyewe, kutoka kwenye orodha.']),
      kind: 'custom_crm',
      funnelStage: 'hot',
    },
  ];
}

type BlueprintPrompt = Pick<
  CreatorPayload,
  'name' | 'objective' | 'budgetTzs' | 'budgetType' | 'geoLocations' | 'geoSpec' | 'mediaIds'
>;

/**
 * Shares one budget among two ad sets by placing it on the campaign and giving the ad sets none.
 * Place and ages are the only targeting that it sets.
 */
export function drawBlueprint(prompt: BlueprintPrompt & CopyPrompt): Blueprint {
  const { objective, budgetTzs, budgetType, geoLocations, geoSpec } = prompt;
  const copyVariants = writeCopy(prompt);
  // The ranges meet at 34 and 35 without overlapping, so nobody belongs to both ad sets and their
  // results can be compared.
  const ages = [
    [18, 34],
    [35, 65],
  ] as const;
  // Ads are dealt out in turn: three versions over two ad sets get the indexes 0, 1, 0, so the
  // first ad set holds two ads. applyBlueprint reads these as positions in adSets, so the two
  // lists have to stay in step. Each ad takes the first of the chosen media, or an empty list when
  // none was chosen.
  return {
    summary: inBoth([
      'Two age groups share one budget, so that you see which of them answers better.',
      'Makundi mawili ya umri yanatumia bajeti moja, ili uone lipi linaitikia vizuri zaidi.',
    ]),
    campaign: { name: prompt.name || shortened(prompt.brief, 40), objective, budgetTzs, budgetType },
    adSets: ages.map(([ageMin, ageMax]) => ({
      name: `${ageMin}–${ageMax}`,
      targeting: { ageMin, ageMax, geoLocations, geoSpec },
    })),
    ads: copyVariants.map(({ headline, primaryText, callToAction }, index) => ({
      name: headline,
      adSetIndex: index % ages.length,
      creative: { headline, primaryText, callToAction, mediaIds: prompt.mediaIds.slice(0, 1) },
    })),
    copyVariants,
  };
}
