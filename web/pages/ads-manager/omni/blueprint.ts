/*
 * Folds a picked copy variant into a blueprint just before a campaign is created from it, leaving
 * the original object untouched.
 */
import type { Blueprint } from '#contract/ads-manager/ai-requests.ts';

/** A copy of the blueprint whose first ad carries the chosen variant's words. */
export function withVariant(blueprint: Blueprint, position: number): Blueprint {
  const variant = blueprint.copyVariants?.[position];
  const [first, ...others] = blueprint.ads ?? [];
  // A position of -1 or past the end finds no variant; the same object then goes back, without
  // selectedCopyVariant.
  if (!variant || !first) return blueprint;
  // `||` is used so that an empty string in the variant also keeps the ad's present words.
  const creative = {
    ...first.creative,
    headline: variant.headline || first.creative?.headline,
    primaryText: variant.primaryText || variant.description || first.creative?.primaryText,
    callToAction: variant.callToAction || first.creative?.callToAction,
  };
  return { ...blueprint, ads: [{ ...first, creative }, ...others], selectedCopyVariant: position };
}
