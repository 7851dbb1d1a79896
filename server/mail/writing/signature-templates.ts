/*
 * Builds the HTML of a signature and the wording of its disclaimer. renderSignature settles the
 * colours, then fills a template from the fields or cleans the markup it was given, and adds the
 * disclaimer last. Field text is escaped before it reaches a template, so templates only join
 * finished markup and must not escape it again.
 */
import { escapeHtml } from '#contract/escape-html.ts';
import {
  resolveSigColors,
  type Signature,
  type SignatureColours,
  withoutDisclaimer,
  wrapSigDisclaimer,
} from '#contract/mail/signature.ts';
import { safeSignatureHtml } from '../safe-html.ts';

const FONT = 'font:13px/1.5 Arial,Helvetica,sans-serif';

/** Each is markup already, and empty where its fields are. */
interface Pieces {
  name: string;
  role: string;
  contacts: string[];
  extra: string;
}

/**
 * Empty markup gives an empty string and no div, so an unfilled field leaves no gap. Nested calls
 * pass this on: with no contacts and no extra line, the classic template has no border either.
 */
const line = (markup: string, style = '') => markup && `<div style="${style}">${markup}</div>`;
const lines = (markups: string[]) => markups.map((markup) => line(markup)).join('');
/**
 * Empty parts go before the join, so `a`, an empty string and `b` give `a · b` with no stray dot.
 */
const dotted = (markups: string[]) => markups.filter(Boolean).join(' · ');
const heading = (name: string, colour: string) => line(name, `font-size:16px;font-weight:bold;color:${colour}`);

type Template = (pieces: Pieces, colours: SignatureColours) => string;

const classic: Template = ({ name, role, contacts, extra }, colours) =>
  heading(name, colours.heading) +
  line(role) +
  line(lines([dotted(contacts), extra]), `margin-top:6px;padding-top:6px;border-top:2px solid ${colours.accent}`);

const stripe: Template = ({ name, role, contacts, extra }, colours) =>
  line(
    heading(name, colours.heading) + lines([role, ...contacts, extra]),
    `padding-left:12px;border-left:4px solid ${colours.accent}`,
  );

/**
 * The heading colour is not used here: name and role are white on a band of the accent colour.
 */
const banner: Template = ({ name, role, contacts, extra }, colours) =>
  line(heading(name, '#ffffff') + line(role), `padding:10px 14px;color:#ffffff;background-color:${colours.accent}`) +
  line(lines([dotted(contacts), extra]), 'padding:8px 14px');

const compact: Template = ({ name, role, contacts, extra }, colours) =>
  lines([dotted([name && `<b style="color:${colours.heading}">${name}</b>`, role]), dotted([...contacts, extra])]);

const TEMPLATES = new Map(Object.entries({ classic, stripe, banner, compact }));

type Design = Omit<Signature, 'id' | 'name'>;

function renderTemplate({ templateId = '', fields = {} }: Design, colours: SignatureColours): string {
  const { phone = '', email = '', website = '' } = fields;
  const link = (text: string, address: string) =>
    text &&
    `<a href="${escapeHtml(address)}" style="color:${colours.accent};text-decoration:none">${escapeHtml(text)}</a>`;
  const contacts = [
    link(phone, `tel:${phone.replaceAll(/[^\d+]/g, '')}`),
    link(email, `mailto:${email}`),
    link(website, /^https?:\/\//i.test(website) ? website : `https://${website}`),
  ];
  const role = dotted([escapeHtml(fields.title), escapeHtml(fields.company)]);
  const pieces = { name: escapeHtml(fields.fullName), role, contacts, extra: escapeHtml(fields.extraLine) };
  // A missing or unknown template id falls back to classic.
  const template = TEMPLATES.get(templateId) ?? classic;
  return line(template(pieces, colours), `max-width:520px;${FONT};color:${colours.body}`);
}

/** The markup that letters get. Rendering a rendered signature again changes nothing. */
export function renderSignature(design: Design): string {
  const colours = resolveSigColors(design.fields?.colors, design.accentColor);
  // The old disclaimer comes off here because a new one is added at the end. Otherwise each save
  // of stored markup would add one more.
  const given = design.kind === 'image' ? (design.imageHtml ?? '') : withoutDisclaimer(design.html);
  // The html kind ignores the stored markup and is built anew from its fields, so a change to the
  // fields shows at the next save.
  const markup = design.kind === 'html' ? renderTemplate(design, colours) : safeSignatureHtml(given);
  return wrapSigDisclaimer(markup, design.disclaimer ?? '', colours.disclaimer);
}

/**
 * Only the exact locale `sw` gives Swahili; any other value gives English. An empty owner is
 * replaced by a general word for the sender.
 */
export function disclaimerText(locale: string, owner: string): string {
  if (locale === 'sw') {
    return `Barua pepe hii na viambatisho vyake ni siri, na ni kwa ajili ya mlengwa pekee. Ikiwa umeipokea kimakosa, tafadhali ifute na umjulishe ${owner || 'mtumaji'}.`;
  }
  return `This email and its attachments are confidential and meant for the addressee alone. If it reached you by mistake, please delete it and tell ${owner || 'the sender'}.`;
}
