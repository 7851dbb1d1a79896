import { isStoredId, withoutFileCodes } from '#contract/attorneys/stored-names.ts';

type Text = string | null | undefined;

export function looksLikeBackendId(value: Text): boolean {
  return isStoredId(value?.trim() ?? '');
}

/** A name without its bracketed file codes; empty when only a code or an id is left. */
export function humanLabel(value: Text): string {
  const text = withoutFileCodes(value ?? '')
    .replace(/\[[A-Z\d][A-Z\d._/-]{2,}\]$/, '')
    .trim();
  return isStoredId(text) ? '' : text;
}

/** For a place that must show something: the cleaned name, else the stored one. */
export function shownName(value: Text): string {
  return humanLabel(value) || (value ?? '');
}

export function titleCaseEnum(key: Text): string {
  return (key ?? '').replaceAll('_', ' ').replaceAll(/\b[a-z]/g, (letter) => letter.toUpperCase());
}
