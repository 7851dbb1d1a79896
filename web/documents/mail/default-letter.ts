/*
 * Builds the default subject and HTML body of a letter from the facts about a document or a
 * message. The body is a greeting, a middle part and a sign-off joined by blank lines; a branded
 * letter starts as a single blank line. Plain text is escaped on its way into the markup, while
 * `bodyHtml` and a signature go in as HTML, so the caller must have prepared them.
 */
import { documentNames } from '#contract/documents/document-type.ts';
import { lang } from '#core/language.ts';
import { escapeHtml } from '#core/outside-text/escape-html.ts';
import { WORDS } from '#ui/common-words.ts';
import type { CompanyIdentity, LetterFacts } from './mail-options.ts';

const BLANK_LINE = '<div><br></div>';

const paragraph = (text: string) => `<div>${escapeHtml(text)}</div>`;

export const documentKindLabel = (docType: string) => lang(...documentNames(docType));

export function defaultSubject({ subject, messageOnly, docType, ref, companyName }: LetterFacts): string {
  if (subject) return subject;
  if (messageOnly)
    return companyName ? lang('Message from ', 'Ujumbe kutoka ') + companyName : lang('Message', 'Ujumbe');
  // Without a `ref`, the trim drops the space left after the kind.
  const document = `${documentKindLabel(docType)} ${ref ?? ''}`.trim();
  return companyName ? document + lang(' from ', ' kutoka ') + companyName : document;
}

function documentSentence({ docType, ref = '', amount = '', date }: LetterFacts): string {
  if (docType === 'invoice') {
    // The full stop is part of the ending, so the sentence closes with or without a date: "for TSh
    // 5." or "for TSh 5, due on 1 May."
    const ending = date ? lang(`, due on ${date}.`, `, inayopaswa kulipwa tarehe ${date}.`) : '.';
    return lang(
      `Thank you for your business. Please find attached invoice ${ref} for ${amount}${ending}`,
      `Asante kwa kufanya kazi nasi. Tafadhali pokea ankara ${ref} ya ${amount}${ending}`,
    );
  }
  if (docType === 'quotation') {
    const ending = date ? lang(`, valid until ${date}.`, `, halali hadi ${date}.`) : '.';
    return lang(
      `Thank you for the opportunity. Please find attached our quotation ${ref} for ${amount}${ending}`,
      `Asante kwa nafasi hii. Tafadhali pokea nukuu ya bei ${ref} ya ${amount}${ending}`,
    );
  }
  // An empty `amount` ends the `&&` at once, so " for " appears only with a sum after it.
  const document = `${documentKindLabel(docType)} ${ref}${amount && lang(' for ', ' ya ') + amount}`;
  const thanks = docType === 'receipt' ? lang('Thank you for your payment. ', 'Asante kwa malipo yako. ') : '';
  return thanks + lang(`Please find attached ${document}.`, `Tafadhali pokea ${document}.`);
}

/** The closing of a letter: over the member's signature when one is given, else over the company's name. */
export function signOff({ companyName = '' }: CompanyIdentity, signatureHtml = ''): string {
  const signature = signatureHtml || `<div><b>${escapeHtml(companyName)}</b></div>`;
  // `replaceSignOff` finds the closing by this attribute, and `sanitiseLetter` names it so that it
  // is kept.
  return `<div data-vdm-sign="1">${paragraph(lang('Kind regards,', 'Wako,'))}${signature}</div>`;
}

export function defaultLetter(facts: LetterFacts): string {
  if (facts.branded) return BLANK_LINE;

  const name = facts.customerName || (facts.messageOnly ? lang('Client', 'Mteja') : WORDS.customer());
  const greeting = paragraph(lang(`Dear ${name},`, `Ndugu ${name},`));
  const lastLine = lang(
    'If you have any questions, feel free to contact us.',
    'Kwa swali lolote, usisite kuwasiliana nasi.',
  );
  // `bodyHtml` must bypass `paragraph`, which would turn its tags into visible text.
  const body = facts.messageOnly ? [facts.bodyHtml || BLANK_LINE] : [documentSentence(facts), lastLine].map(paragraph);
  return [greeting, ...body, signOff(facts)].join(BLANK_LINE);
}
