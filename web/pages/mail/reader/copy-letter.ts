/*
 * Turns a letter into text for the clipboard and tells the reader how the copy went.
 * formatMessageForClipboard builds a header block and adds the body from letterText;
 * copyMessageToClipboard writes it and returns the outcome. copyLetter and copyAndTell add the
 * banner through tell.
 */
import { parseAddress, splitAddressField } from '#contract/mail/addresses.ts';
import type { MailMessage } from '#contract/mail/letter.ts';
import { lang } from '#core/language.ts';
import { writeClipboard } from '#ui/actions/copy-text.ts';
import { WORDS } from '#ui/common-words.ts';
import { setError, setNotice } from '../session/banner.ts';
import { letterText } from './letter-text.ts';
import { squeeze } from './quoted-history.ts';

/**
 * Each party is squeezed before joining, so a header folded over several lines comes out as one.
 */
export function formatParty(field: string | undefined): string {
  const parties = splitAddressField(field).map((piece) => {
    const { name, email } = parseAddress(piece);
    return squeeze(name && email ? `${name} <${email}>` : name || email);
  });
  return parties.join(', ');
}

function formatHumanDate(raw = ''): string {
  const date = new Date(raw);
  // A date that cannot be parsed is copied as it came; a missing one gives an empty value.
  if (Number.isNaN(date.getTime())) return raw;
  const parts = { day: 'numeric', month: 'short', year: 'numeric', hour: '2-digit', minute: '2-digit' } as const;
  return date.toLocaleString(lang('en-GB', 'sw-TZ'), parts);
}

function formatMessageForClipboard(letter: MailMessage, withHistory: boolean): string {
  const cc = formatParty(letter.cc);
  const headers = [
    [lang('From', 'Kutoka'), formatParty(letter.from)],
    [lang('To', 'Kwa'), formatParty(letter.to)],
    ...(cc ? [[lang('Cc', 'Nakala'), cc]] : []),
    [lang('Subject', 'Mada'), squeeze(letter.subject ?? '')],
    [WORDS.date(), formatHumanDate(letter.date)],
  ];
  // Gives lines such as "*Subject:* Lunch".
  const head = headers.map(([label, value]) => `*${label}:* ${value}`).join('\n');
  // An empty body is dropped, so the text does not end in blank lines.
  return [head, letterText(letter, { withHistory })].filter(Boolean).join('\n\n');
}

/**
 * Quoted history is left out unless asked for. The text is returned even when writing failed.
 */
export async function copyMessageToClipboard(letter: MailMessage, { showQuotedHistory = false } = {}) {
  const text = formatMessageForClipboard(letter, showQuotedHistory);
  return { ok: await writeClipboard(text), text };
}

function tell(isCopied: boolean, notice = lang('Copied.', 'Imenakiliwa.')): void {
  if (isCopied) setNotice(notice);
  else setError('copy_failed');
}

/**
 * Without a notice, tell falls back to its default wording.
 */
export const copyAndTell = async (text: string, notice?: string) => tell(await writeClipboard(text), notice);

export const copyLetter = async (letter: MailMessage, showQuotedHistory: boolean) =>
  tell((await copyMessageToClipboard(letter, { showQuotedHistory })).ok);
