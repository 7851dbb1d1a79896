/*
 * Stands between the ads routes and the language model: one function refuses with a 503 when no
 * model is set up, the other gathers the facts that the writing rules share.
 */
import { askModel, hasLanguageModel } from '#server/outside/language-model.ts';
import { companyOf } from '#server/platform/company/members.ts';
import { agency, brandBriefs } from '../records.ts';
import { type AdsContext, chosenClientId, refuseAds } from '../scope.ts';
import type { CopyPrompt } from './copy-rules.ts';

export function askAdsModel<Prompt, Answer extends object>(
  context: AdsContext,
  prompt: Prompt,
  rule: (prompt: Prompt) => Answer,
) {
  if (!hasLanguageModel(context))
    refuseAds(503, 'ads_ai_not_configured', ['No AI key has been saved.', 'Hakuna ufunguo wa AI uliohifadhiwa.']);
  return askModel(context, prompt, rule);
}

/** A brief, with the name and the brand voice of the business that it is for. */
export function copyPrompt(
  context: AdsContext,
  { brief, language = 'en' }: { brief: string; language?: string },
): CopyPrompt {
  // The name and the brand are looked up by the same id. With no client chosen, the company's own
  // name is used, along with a brand brief that has no clientId.
  const chosen = chosenClientId(context);
  const businessName = agency.clients.find(context, chosen)?.name ?? companyOf(context).displayName;
  const brand = brandBriefs.list(context).find(({ clientId }) => clientId === chosen);
  return { brief: brief || businessName, language, businessName, brand };
}
