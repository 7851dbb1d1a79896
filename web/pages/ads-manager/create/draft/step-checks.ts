/*
 * Decides whether a step of the ad draft may be left, and gives the message to show if it may not.
 * Each step has a function that lists its checks, where an entry is a message if the rule is
 * broken and falsy if it is kept. The budget check is added on whichever step asks for the money.
 * The first truthy entry wins, so the order of a list is the order in which the user meets the
 * messages. The draft is only read here.
 */
import { platformLabel } from '#contract/ads-manager/account.ts';
import { today } from '#contract/calendar-day.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { creativeFor } from './creative.ts';
import type { LoadedDraft } from './draft.ts';
import { badLink, isWebAddress } from './links.ts';
import { mediaError } from './media-fit.ts';
import { platformsWithoutLocation } from './targeting.ts';
import {
  accountsOf,
  amountFor,
  budgetLevel,
  currencyOf,
  fundedTargets,
  goalOf,
  isCarousel,
  isPooled,
  networksOf,
  onlyPlatform,
  platformsOf,
  type Target,
  totalOf,
} from './targets.ts';
import { GOOGLE_LIMITS, mainTextLabel } from './words.ts';

export type Step = 1 | 2 | 3;

interface WordProblem {
  text: string;
  /** Whose tab of words holds the field concerned. */
  platform?: string;
}

/**
 * Falsy means that the rule is kept, which lets a check be written as `condition && message`.
 */
type Problem = string | WordProblem | false | undefined;

/**
 * Adding to an existing campaign skips the steps that are already settled: an ad set starts at 2,
 * an ad at 3.
 */
export const FIRST_STEPS = { new: 1, adset: 2, ad: 3 } as const;

export const pickGoal = () => lang('Pick what you want people to do', 'Chagua unachotaka watu wafanye');
export const enterTotal = () =>
  lang('Enter the total and AI shows how it splits.', 'Weka jumla, na AI itaonyesha inavyogawanywa.');

/** The step that asks for the money, if any does. */
export function budgetStep(draft: LoadedDraft): Step | undefined {
  // The pool comes first because one sum then feeds several campaigns. LinkedIn alone has its
  // budget on the ad set and asks in step 2, but LinkedIn together with Meta asks here.
  if (isPooled(draft) || budgetLevel(draft) === 'campaign') return 1;
  // The mode is tested too, since `budgetLevel` answers 'adset' for LinkedIn even when only an ad
  // is added.
  return budgetLevel(draft) === 'adset' && draft.mode !== 'ad' ? 2 : undefined;
}

function whyUnsplit({ plan }: LoadedDraft): string {
  return plan
    ? lang('The total is too small to split', 'Jumla ni ndogo mno kugawanywa')
    : lang('The split is not ready yet. Try again in a moment.', 'Mgawanyo bado haujawa tayari. Jaribu tena punde.');
}

function budgetProblem(draft: LoadedDraft): Problem {
  // An empty or non-numeric budget counts as 0, so it is caught by the next line.
  const total = totalOf(draft);
  if (total <= 0) return lang('Enter a budget', 'Weka bajeti');
  if (!isPooled(draft)) return false;
  // With an automatic split it is enough that one platform got money. The others simply get no
  // campaign.
  if (draft.poolAuto) return fundedTargets(draft).length === 0 && whyUnsplit(draft);
  // Typed amounts are kept per platform, not per campaign, so two Meta accounts count once here.
  const given = sumBy(platformsOf(draft), (platform) => amountFor(draft, platform));
  const [sum, wanted] = [given, total].map((amount) => formatMoney(amount, currencyOf(draft)));
  // Less than one whole unit of difference is let through: three times 33,333.33 against 100,000
  // passes, while 99,999 is refused.
  return (
    Math.abs(given - total) >= 1 &&
    lang(`The amounts add up to ${sum}, not ${wanted}`, `Kiasi kinafika ${sum}, si ${wanted}`)
  );
}

function campaignProblems(draft: LoadedDraft): Problem[] {
  const isApp = onlyPlatform(draft) === 'google' && networksOf(draft)[0] === 'app';
  return [
    !draft.objective && pickGoal(),
    accountsOf(draft).length === 0 && lang('Pick an ad account', 'Chagua akaunti ya matangazo'),
    isApp && !draft.appId.trim() && lang('Enter the id of your app', 'Weka kitambulisho cha programu yako'),
  ];
}

function adSetProblems(draft: LoadedDraft): Problem[] {
  // Only the first platform without a place is named. If there is none this is undefined, and the
  // check below stays falsy.
  const nowhere = platformsWithoutLocation(draft).map((platform) => platformLabel(platform))[0];
  // Unset ages get the same 18 and 65 that `targetingFor` sends, so blank fields pass.
  const [youngest, oldest] = [draft.ageMin || 18, draft.ageMax || 65];
  const isSearch = onlyPlatform(draft) === 'google' && networksOf(draft)[0] === 'search';
  // Keywords and placements are checked only for a single campaign, because a pool sends neither.
  // An end date of today still passes. The lifetime rule is skipped when this draft sets no
  // budget.
  return [
    nowhere && lang(`Add a location for ${nowhere}`, `Ongeza eneo kwa ${nowhere}`),
    (youngest < 13 || oldest > 65 || youngest > oldest) &&
      lang('Ages run from 13 to 65, the youngest first', 'Umri ni kati ya 13 na 65, mdogo kwanza'),
    isSearch && draft.keywords.length === 0 && lang('Add at least one keyword', 'Ongeza angalau neno kuu moja'),
    draft.placementMode === 'manual' &&
      onlyPlatform(draft) === 'meta' &&
      Object.keys(draft.positions).length === 0 &&
      lang('Choose at least one placement', 'Chagua angalau sehemu moja ya kuonekana'),
    draft.endDate && draft.endDate < today() && lang('The end date has passed', 'Tarehe ya mwisho imepita'),
    budgetStep(draft) &&
      draft.budgetType === 'lifetime' &&
      !draft.endDate &&
      lang('A lifetime budget needs an end date', 'Bajeti ya muda wote inahitaji tarehe ya mwisho'),
  ];
}

function wordProblems(draft: LoadedDraft, target: Target): Problem[] {
  const { headlines = [], descriptions = [], primaryText, destinationUrl = '' } = creativeFor(draft, target);
  const isGoogle = target.platform === 'google';
  // Search needs 3 headlines and 2 descriptions, any other network one of each: two headlines pass
  // for display but not for search.
  const [fewestHeadlines, fewestDescriptions] = target.channel === 'search' ? [3, 2] : [1, 1];
  // On Google only an app campaign does without a link. Elsewhere the goal decides, and it comes
  // from the existing campaign if the draft has none.
  const needsLink = isGoogle ? target.channel !== 'app' : ['traffic', 'sales'].includes(goalOf(draft));
  const problems = [
    !isGoogle &&
      !primaryText &&
      lang(`Fill in “${mainTextLabel(target.platform)}”`, `Jaza “${mainTextLabel(target.platform)}”`),
    isGoogle &&
      (headlines.length < fewestHeadlines || descriptions.length < fewestDescriptions) &&
      lang(
        `Write at least ${fewestHeadlines} headline(s) and ${fewestDescriptions} description(s)`,
        `Andika angalau vichwa ${fewestHeadlines} na maelezo ${fewestDescriptions}`,
      ),
    headlines.some(({ length }) => length > GOOGLE_LIMITS.headline) &&
      lang('A headline takes 30 characters at most', 'Kichwa kisizidi herufi 30'),
    needsLink && !destinationUrl && lang('Add the link that people go to', 'Weka kiungo ambacho watu watafungua'),
    destinationUrl && !isWebAddress(destinationUrl) && badLink(),
  ];
  const { platform } = target;
  // A falsy entry stays falsy, so the label is put only before a real message.
  return problems.map((problem) => problem && { text: `${platformLabel(platform)}: ${problem}`, platform });
}

function adProblems(draft: LoadedDraft): Problem[] {
  // Cards left over from a carousel are ignored once the layout or the accounts no longer allow
  // one.
  const cards = isCarousel(draft) ? draft.cards : undefined;
  // Media problems come before those of the words. A platform with no share of the pool is not
  // asked for words.
  return [
    mediaError(draft),
    cards && cards.length < 2 && lang('A carousel needs at least two cards', 'Mfululizo unahitaji angalau kadi mbili'),
    cards?.some(({ url }) => url && !isWebAddress(url)) && badLink(),
    ...fundedTargets(draft).flatMap((target) => wordProblems(draft, target)),
  ];
}

const CHECKS = { 1: campaignProblems, 2: adSetProblems, 3: adProblems };

/** The first reason why the step may not be left. */
export function stepProblem(draft: LoadedDraft, step: Step): WordProblem | undefined {
  // The step's own problems go before the budget, which is checked on one step at most.
  const problems = [...CHECKS[step](draft), budgetStep(draft) === step && budgetProblem(draft)];
  const first = problems.find(Boolean) || undefined;
  return typeof first === 'string' ? { text: first } : first;
}
