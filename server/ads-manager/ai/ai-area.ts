/*
 * Serves the AI tools of the ads manager. The text routes share one path through ask, which
 * completes the body with the business and its brand, passes it with a rule to askAdsModel and
 * logs the activity under the AI actor. The platform ideas come straight from the rules, without
 * askAdsModel. The last two routes take proposals back in a request body and turn them into
 * records.
 */
import * as v from 'valibot';
import type { ActivityTitle } from '#contract/ads-manager/activity-titles.ts';
import { SHAPES } from '#contract/ads-manager/media.ts';
import { longText, requiredLongText, shortText, wholeNumber } from '#contract/field-shapes.ts';
import { defineArea } from '#server/platform/area.ts';
import { serve } from '#server/platform/serve.ts';
import { AI_ACTOR, logActivity } from '../activity-log.ts';
import { paintIntoLibrary } from '../media/media-library.ts';
import { omniBrief } from '../omni/omni-drafts.ts';
import { accounts } from '../records.ts';
import { type AdsContext, getInScope, scopedBody } from '../scope.ts';
import { askAdsModel, copyPrompt } from './ads-model.ts';
import { applyBlueprint, applySetUp, blueprintBody, setUpBody } from './apply-proposals.ts';
import { type CopyPrompt, researchKeywords, writeCopy } from './copy-rules.ts';
import { composeAd, drawBlueprint, platformIdeas, proposeAudiences } from './proposal-rules.ts';

const brief = requiredLongText;
const language = shortText;
const texts = v.array(longText);

/**
 * The defaults give composeAd real lists for docNotes and links, which it counts and joins without
 * checking that they are there.
 */
const composeBody = scopedBody({
  brief,
  language,
  url: longText,
  objective: shortText,
  businessName: shortText,
  targets: v.array(v.object({ platform: shortText })),
  docNotes: v.optional(texts, []),
  links: v.optional(texts, []),
});

function ask<Body extends { brief: string; language?: string }, Answer extends object>(
  context: AdsContext & { body: Body },
  action: ActivityTitle,
  rule: (prompt: Body & CopyPrompt) => Answer,
) {
  // The body is spread last, so its fields win over those of copyPrompt. In a compose request the
  // businessName that was sent replaces the one looked up, while the brand still comes from
  // copyPrompt.
  const answer = askAdsModel(context, { ...copyPrompt(context, context.body), ...context.body }, rule);
  // The refusal for a missing AI key is thrown before this line, so it leaves no activity. The
  // brief has no name to log, so its first 60 characters serve as the target.
  logActivity(context, action, { name: context.body.brief.slice(0, 60) }, AI_ACTOR);
  return answer;
}

/**
 * The write-copy route slices the three versions that writeCopy makes, so a count of 2 gives two
 * and a count of 5 still gives three. The image route calls askAdsModel itself, because its text
 * is named prompt and ask needs a brief.
 */
export const adsAiArea = defineArea({
  modules: ['ads_manager'],
  routes: [
    serve('POST /ads-manager/ai/compose', { body: composeBody }, (context) => ask(context, 'Ad composed', composeAd)),

    serve(
      'POST /ads-manager/ai/write-copy',
      { body: scopedBody({ brief, language, count: wholeNumber(1) }) },
      (context) => ask(context, 'Copy written', (prompt) => ({ variants: writeCopy(prompt).slice(0, prompt.count) })),
    ),

    serve('POST /ads-manager/ai/research-keywords', { body: scopedBody({ brief }) }, (context) =>
      ask(context, 'Keywords researched', (prompt) => ({ keywords: researchKeywords(prompt.brief) })),
    ),

    serve('POST /ads-manager/ai/research-audience', { body: scopedBody({ brief }) }, (context) =>
      ask(context, 'Audiences researched', (prompt) => ({ audiences: proposeAudiences(prompt) })),
    ),

    serve(
      'POST /ads-manager/ai/blueprint',
      { body: scopedBody({ ...omniBrief.entries, name: shortText, language, mediaIds: texts }) },
      (context) => ask(context, 'Blueprint drawn', (prompt) => ({ blueprint: drawBlueprint(prompt) })),
    ),

    serve('POST /ads-manager/ai/image', { body: scopedBody({ prompt: brief, shape: v.picklist(SHAPES) }) }, (context) =>
      askAdsModel(context, context.body, ({ prompt, shape }) => ({
        media: paintIntoLibrary(context, prompt, shape, { aiGenerated: true }),
      })),
    ),

    // These come from the platforms, so they need no AI key.
    serve(
      'POST /ads-manager/ai/platform-assets',
      { body: scopedBody({ adAccountIds: texts, language, themes: texts }) },
      (context) => {
        const { adAccountIds, themes } = context.body;
        // The first theme serves as the brief. Without one the brief is empty, and copyPrompt puts
        // the business name in its place.
        const prompt = copyPrompt(context, { ...context.body, brief: themes[0] ?? '' });
        // Looks up each id in scope before the filter, so the accounts of other platforms are
        // checked too.
        const asked = adAccountIds.map((id) => getInScope(context, accounts, id));
        // Accounts of other platforms are dropped without an error, so the answer can hold fewer
        // entries than there were ids, or none.
        const offering = asked.filter(({ platform }) => platform === 'meta' || platform === 'google');
        // Two accounts of one platform give two entries, told apart by their accountName.
        return { platforms: offering.map((account) => platformIdeas(account, prompt)) };
      },
    ),

    serve('POST /ads-manager/ai/setup/apply', { body: setUpBody }, (context) => ({
      results: applySetUp(context, context.body),
    })),
    serve('POST /ads-manager/campaigns/from-blueprint', { body: blueprintBody }, (context) =>
      applyBlueprint(context, context.body),
    ),
  ],
});
