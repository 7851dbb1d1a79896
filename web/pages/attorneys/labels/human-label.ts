const SERVER_IDS = [
  /^([a-z][a-z\d]{0,24}-)?[\da-f]{8}-[\da-f]{4}-[1-5][\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/i,
  /^(cli|mat|pty|usr|hrg|hrp|act|dtpl|djob|rfr|rfp|inv|fin|doc|fil|apt|tsk|ewall)_[a-z\d]+$/i,
  /^[a-z]{2,8}_[\da-f]{10,}$/i,
];

type Text = string | null | undefined;

export function looksLikeBackendId(value: Text): boolean {
  const text = value?.trim() ?? '';
  return SERVER_IDS.some((shape) => shape.test(text));
}

/** A name without its bracketed file codes; empty when only a code or an id is left. */
export function humanLabel(value: Text): string {
  const text = (value ?? '')
    .trim()
    .replace(/^(\[[^\]]*\]\s*)+/, '')
    .replace(/\[[A-Z\d][A-Z\d._/-]{2,}\]$/, '')
    .trim();
  return looksLikeBackendId(text) ? '' : text;
}

/** For a place that must show something: the cleaned name, else the stored one. */
export function shownName(value: Text): string {
  return humanLabel(value) || (value ?? '');
}

export function titleCaseEnum(key: Text): string {
  return (key ?? '').replaceAll('_', ' ').replaceAll(/\b[a-z]/g, (letter) => letter.toUpperCase());
}
