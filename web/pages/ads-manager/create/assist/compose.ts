/*
 * Sends the brief, website, references and targets to the AI and puts the reply into the draft:
 * first the words, then links, keywords and set-up, and last a check of the website's tags.
 * `compose` holds on to the draft as it was when asked and sets it beside the live one, because
 * the user can go on editing while the request runs. The tag check must come last, since it works
 * on the set-up that the reply brought. `drawPicture` is a separate path that asks for one square
 * picture. Both send the user to the brief box when there is nothing to work from.
 */
import type { ComposedAd } from '#contract/ads-manager/ai-requests.ts';
import { isVideo, mediaWithIds } from '#contract/ads-manager/media.ts';
import { lang, language } from '#core/language.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { adsData } from '../../ads-data.ts';
import { answerOf } from '../../frame/failures.ts';
import { checkSiteTags, tagLine } from '../../frame/site-tags.ts';
import { addToLibrary } from '../../media/media-library.ts';
import type { DraftChange, LoadedDraft } from '../draft/draft.ts';
import { MOST_LINKS } from '../draft/links.ts';
import { pickGoal } from '../draft/step-checks.ts';
import { takeKeywords } from '../draft/targeting.ts';
import { currencyOf, distinct, goalOf, platformsOf, targetsOf, totalOf } from '../draft/targets.ts';
import { filled, takeWritten, tidyLists, wordsOf } from '../draft/words.ts';
import { chooseArrived, type Flow } from '../flow.ts';

export const BRIEF_BOX_ID = 'ads-brief';
/**
 * Applied to media and to document notes separately, so up to three of each go out.
 */
const MOST_REFERENCES = 3;

/**
 * Attachments come before the ad's own media and so win the places: attachments A and B with ad
 * media B, C and D leave A, B and C. Documents are skipped because they travel as notes.
 */
function mediaForAi({ aiRefs, mediaIds }: LoadedDraft): string[] {
  const attached = aiRefs.flatMap((attachment) => (attachment.kind === 'document' ? [] : attachment.mediaId));
  return distinct([...attached, ...mediaIds]).slice(0, MOST_REFERENCES);
}

/**
 * Speaks of a video only if one is among the media that would really be sent; a video cut off by
 * the limit does not count.
 */
export function aiIsWorking(draft?: LoadedDraft): string {
  return draft && mediaWithIds(draft.library, mediaForAi(draft)).some(isVideo)
    ? lang('Watching your video…', 'Inatazama video yako…')
    : lang('AI is setting it up…', 'AI inaandaa…');
}

function askForBrief(message: string): void {
  toast(message, 'error');
  const box = document.getElementById(BRIEF_BOX_ID);
  const panel = box?.closest('details');
  // A closed `details` hides its content, and a hidden field cannot take focus, so the panel is
  // opened first.
  if (panel) panel.open = true;
  box?.focus();
}

function takeWords(flow: Flow, asked: LoadedDraft, { copy = {} }: ComposedAd): void {
  for (const [platform, written] of Object.entries(copy)) {
    const { headline, primaryText: primary, headlines = [], descriptions = [], longHeadline, businessName } = written;
    const lists = tidyLists(headlines, descriptions);
    // A list that the AI left empty goes on as `undefined`, which keeps "not written" apart from a
    // written list.
    const words = {
      headline,
      primary,
      longHeadline,
      businessName,
      headlines: headlines.length > 0 ? lists.headlines : undefined,
      descriptions: descriptions.length > 0 ? lists.descriptions : undefined,
    };
    // Reads `flow.draft` anew in each round, since the change for one platform must build on the
    // change for the platform before it.
    flow.change(takeWritten(flow.draft, asked, platform, words));
  }
}

function proposals(draft: LoadedDraft, asked: LoadedDraft, reply: ComposedAd): DraftChange {
  // A proposed link counts only if it has an address and the user has not changed that platform's
  // link since the request went out. An edit made meanwhile wins over the AI.
  const links = Object.entries(reply.links ?? {}).filter(
    ([platform, { url }]) => url && draft.linkBy[platform] === asked.linkBy[platform],
  );
  // The reasons and the unticked marks are replaced whole, not merged. Marks are keyed by
  // position, such as `a0`, and would point at other rows in a new set-up. Outside the `new` mode
  // the set-up is cleared, which also ends `checkTags` early.
  return {
    ...takeKeywords(draft, reply.keywords ?? []),
    aiTerms: reply.interests ?? [],
    linkBy: { ...draft.linkBy, ...Object.fromEntries(links.map(([platform, { url }]) => [platform, url])) },
    linkWhy: Object.fromEntries(links.map(([platform, { why }]) => [platform, why])),
    setup: draft.mode === 'new' ? reply.setup : undefined,
    setupOff: {},
  };
}

/** A website audience that its platform's tag could never fill arrives unticked, with the reason. */
async function checkTags(flow: Flow): Promise<void> {
  const { url, accountIds } = flow.draft;
  const reply = url && accountIds.length > 0 && (await checkSiteTags(url, accountIds));
  // Read after the wait, so that the notes go onto the set-up the draft holds now and not onto an
  // earlier one.
  const { setup } = flow.draft;
  // Without an address, an account, an answer or a set-up, the audiences stay as the AI proposed
  // them.
  if (!reply || !reply.ok || !setup) return;
  const working = reply.data.filter(({ state }) => state === 'ok');
  const setupOff = { ...flow.draft.setupOff };

  const audiences = setup.audiences?.map((audience, index) => {
    // Working tags are searched first, so one good tag outweighs a bad one on the same platform:
    // for `missing` and then `ok`, the `ok` tag is found.
    const tag = [...working, ...reply.data].find(({ platform }) => platform === audience.platform);
    if (audience.type !== 'website' || !tag) return audience;
    // Only these two states untick the row; another state that is not `ok` just adds a note. The
    // key must match the one that `rowsOf` in set-up.tsx builds.
    if (tag.state === 'missing' || tag.state === 'other_account') setupOff[`a${index}`] = true;
    if (tag.state !== 'ok') return { ...audience, tagNote: tagLine(tag) };
    return { ...audience, tagNote: '', pixelId: audience.platform === 'meta' ? tag.match : undefined };
  });
  const tagOwners = Object.fromEntries(working.map(({ platform, adAccountId }) => [platform, adAccountId]));
  flow.change({ setup: { ...setup, audiences }, setupOff, tagOwners });
}

/** Lets the AI set the ad up from the brief, or with `copy` only rewrite its words. */
export async function compose(flow: Flow, only?: 'copy'): Promise<void> {
  const { draft } = flow;
  const [brief, url, mediaIds] = [draft.brief.trim(), draft.url.trim(), mediaForAi(draft)];
  const docNotes = draft.aiRefs
    .flatMap((attachment) => (attachment.kind === 'document' ? attachment.notes : []))
    .slice(0, MOST_REFERENCES);
  // One of these is enough: a picture alone, or a single link, lets the request go out.
  if (!brief && !url && mediaIds.length + docNotes.length + draft.links.length === 0) {
    return askForBrief(
      lang(
        'Tell AI what you are advertising, add your website, or attach a picture, video or PDF',
        'Iambie AI unatangaza nini, weka tovuti yako, au ambatisha picha, video au PDF',
      ),
    );
  }
  if (!goalOf(draft)) return toast(pickGoal(), 'error');

  // The service gets a brief even when only a picture was given: the company name stands in, then
  // a fixed text. A total of 0 is sent as no budget at all.
  const body = {
    brief: brief || draft.companyName || 'My business',
    url,
    objective: goalOf(draft),
    language: language.value,
    targets: targetsOf(draft).map(({ platform, channel }) => ({ platform, channel })),
    businessName: draft.companyName,
    budget: totalOf(draft) || undefined,
    currency: currencyOf(draft),
    mediaIds,
    docNotes,
    links: draft.links.slice(0, MOST_LINKS),
  };
  const reply = await answerOf(adsData.call('POST /ads-manager/ai/compose', { body }), 'copy');
  if (!reply) return;
  takeWords(flow, draft, reply);
  // With `only` set, the spread adds nothing, so keywords, links and set-up keep their present
  // values.
  flow.change({
    ai: { imageAi: reply.imageAi, sandboxNote: reply.sandboxNote },
    ...(!only && proposals(flow.draft, draft, reply)),
  });
  // Compared with `false` itself, so a reply that lacks the field counts as written by AI.
  if (reply.ai === false) {
    toast(
      lang(
        'AI is not reachable right now: this is a plain starting text. Edit it before publishing.',
        'AI haipatikani sasa: haya ni maandishi ya kuanzia tu. Yahariri kabla ya kuchapisha.',
      ),
      'error',
    );
  } else toast([lang('AI has written your ad.', 'AI imeandika tangazo lako.'), reply.sandboxNote].join(' ').trim());
  if (!only) await checkTags(flow);
}

export async function drawPicture(flow: Flow): Promise<void> {
  const { draft } = flow;
  const written = platformsOf(draft).flatMap((platform) => {
    const { headline, primary, headlines, descriptions } = wordsOf(draft, platform);
    // For Google the words sit in lists, for the others in two single fields.
    return platform === 'google' ? [...headlines, ...descriptions] : [headline, primary];
  });
  // The brief wins. Without one, the written words are joined, so "Fresh bread" and "Baked daily"
  // give "Fresh bread. Baked daily".
  const prompt = draft.brief.trim() || filled(written).join('. ');
  if (!prompt)
    return askForBrief(
      lang('Tell AI what you are advertising, or add your website', 'Iambie AI unatangaza nini, au weka tovuti yako'),
    );

  const reply = await answerOf(
    adsData.call('POST /ads-manager/ai/image', { body: { prompt, shape: 'square' } }),
    'media',
  );
  if (!reply?.media) return;
  // The picture enters the library before its id is chosen, so the draft does not point at media
  // that the library lacks.
  addToLibrary([reply.media]);
  chooseArrived(flow, draft, [reply.media.mediaId]);
  if (reply.sandboxNote) toast(reply.sandboxNote, 'info');
}
