import { isFields, type Fields } from '#contract/fields.ts';
import { isPublicPage } from '../session/session-check.ts';

/** Documents of the page's own, which keep what it stored in them. */
const WRITTEN_BACK = /^\/(tenants\/blob|contract-farming\/fm-blob)\b/;

/** Here a reply means nothing by `null`, on signed-in pages either. */
const WITHOUT_MEANING = /^\/(ads-manager|attorneys|filing-pro|mf|social-media|whmcs-connector)\//;

function dropNulls(value: unknown, isListed: boolean): unknown {
  if (Array.isArray(value)) return value.map((item) => dropNulls(item, true));
  if (!isFields(value)) return value;
  const kept: Fields = {};
  for (const name of Object.keys(value)) {
    if (value[name] !== null || !(isListed || isPublicPage())) kept[name] = dropNulls(value[name], isListed);
  }
  return kept;
}

/**
 * Production sends `null` for an empty field, and a default stands in for an absent one only. Outside of lists, a reply
 * to a signed-in page may mean something by it.
 */
export function withoutNulls<Data>(reply: Data, path: string): Data;
export function withoutNulls(reply: unknown, path: string): unknown {
  return WRITTEN_BACK.test(path) ? reply : dropNulls(reply, WITHOUT_MEANING.test(path));
}
