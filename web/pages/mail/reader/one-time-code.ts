const OTP_KEYWORD =
  /\b(?:otp|passcode|one[- ]time (?:password|code|pin)|(?:verification|security|sign[- ]?in|login|confirmation|access) code|code|pin|token|msimbo(?! wa (?:mteja|muuzaji|msambazaji|wakala|mfanyakazi|agizo|oda|kampuni|mradi|bidhaa|nchi|posta|benki|tawi|punguzo|hitilafu)\b)|nenosiri|namba ya (?:siri|uthibitisho|uhakiki))\b/gi;
/** On the same line: a heading such as "Verify your account" says nothing of the code below it. */
const NOT_OTP_BEFORE =
  /\b(?:promo(?:tion(?:al)?)?|discount|coupon|voucher|zip|post(?:al)?|area|country|bar|qr|swift|bank|branch|sort|item|product|hs|error|source|dress|tax|tracking|booking|customer|supplier|vendor|agent|account|order|company|project|employee)(?:[^\S\n]|-)*$/i;
const DIGIT_CODE = /\d{3}[ -]\d{3}(?!\d)|\d+/g;
const ALNUM_CODE = /(?<![\w@/=.-])(?=[A-Z]*\d)(?=\d*[A-Z])[A-Z\d]{6,8}(?![\w@/-])/g;
const CURRENCY_BEFORE = /(?:\b(?:tzs|tshs?|shs?|usd|kes|ksh|eur|gbp|shilingi)\.?|[$€£])\s*$/i;

const LONGEST_SEARCHED = 20_000;
/** How far from its keyword a code may stand, in characters. */
const REACH = { strong: 120, weak: 40 };

interface Span {
  start: number;
  end: number;
  text: string;
}

const spansOf = (text: string, pattern: RegExp): Span[] =>
  Array.from(text.matchAll(pattern), ({ 0: found, index }) => ({
    start: index,
    end: index + found.length,
    text: found,
  }));

function keywordHits(text: string): Span[] {
  const isOtherKind = ({ start, text: word }: Span) =>
    /^(code|pin|token)$/i.test(word) && NOT_OTP_BEFORE.test(text.slice(Math.max(0, start - 24), start));
  return spansOf(text, OTP_KEYWORD)
    .filter((hit) => !isOtherKind(hit))
    .slice(0, 60);
}

/** Turns away the digits of a date, a time, a sum of money, or a phone or card number. */
function digitCandidateOk(text: string, { start, end }: Span): boolean {
  const [before, after] = [text.slice(Math.max(0, start - 8), start), text.slice(end, end + 4)];
  if (before.endsWith('-') && !/(^|[^a-zA-Z\d])[A-Z]-$/.test(before)) return false;
  if (/([\w+#@/\\:]|\d[., -])$/.test(before) || CURRENCY_BEFORE.test(before)) return false;
  return !/^([a-z_/\\:%@]|[., -]\d)/i.test(after);
}

function candidates(text: string): Span[] {
  const digits = spansOf(text, DIGIT_CODE)
    .map((span) => ({ ...span, text: span.text.replace(/[ -]/, '') }))
    .filter((span) => /^\d{4,8}$/.test(span.text) && digitCandidateOk(text, span));
  return [...digits.slice(0, 200), ...spansOf(text, ALNUM_CODE)].slice(0, 260);
}

/** Under 1 is within reach. A code before its keyword, or one that looks like a year, must stand closer. */
function remoteness(code: Span, hit: Span): number {
  const distance = code.start >= hit.end ? code.start - hit.end : (hit.start - code.end) * 1.5;
  const reach = /^(code|token)$/i.test(hit.text) ? REACH.weak : REACH.strong;
  return (distance / reach) * (/^(19|20)\d\d$/.test(code.text) ? 8 : 1);
}

export function findOtpCode({ subject, text }: { subject: string; text: string }): { code: string } | null {
  const whole = `${subject}\n${text}`.slice(0, LONGEST_SEARCHED);
  const hits = keywordHits(whole);
  const [nearest] = candidates(whole)
    .map((span) => ({ code: span.text, far: Math.min(...hits.map((hit) => remoteness(span, hit))) }))
    .toSorted((one, other) => one.far - other.far);
  return nearest && nearest.far < 1 ? { code: nearest.code } : null;
}
