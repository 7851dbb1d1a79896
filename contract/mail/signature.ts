/*
 * Describes mail signatures and prepares two parts of their HTML, the colours and the disclaimer.
 * `wrapSigDisclaimer` appends the disclaimer in a div with a fixed class, and `withoutDisclaimer`
 * finds it again by that class, so the two must change together.
 */
import { escapeHtml } from '../escape-html.ts';

export const SIGNATURE_KINDS = ['plain', 'html', 'image'] as const;
export type SignatureKind = (typeof SIGNATURE_KINDS)[number];

export const DEFAULT_SIG_COLORS = { accent: '#1075eb', heading: '#111827', body: '#4c525d', disclaimer: '#70747d' };
export type SignatureColours = typeof DEFAULT_SIG_COLORS;

export interface SignatureFields {
  fullName: string;
  title: string;
  company: string;
  phone: string;
  email: string;
  website: string;
  extraLine: string;
  colors: SignatureColours;
}

/** What the server renders a signature from. */
export interface SignatureDesign {
  templateId: string;
  fields: SignatureFields;
  colors: SignatureColours;
  accentColor: string;
  imageHtml: string;
  disclaimer: string;
}

/**
 * `fields` returns below as a partial, but the top-level `colors` does not, so a palette is read
 * from `fields.colors`.
 */
export interface Signature extends Partial<Omit<SignatureDesign, 'fields' | 'colors'>> {
  id: string;
  name: string;
  /** What goes into a letter, disclaimer included. */
  html: string;
  isDefault?: boolean;
  /** Empty for a signature that is bound to no mailbox. */
  mailboxEmail?: string;
  kind?: SignatureKind;
  fields?: Partial<SignatureFields>;
}

export interface SignatureTemplate {
  id: string;
  name?: string;
}

export const DEFAULT_TEMPLATE = 'classic';
export const SIGNATURE_TEMPLATES = [
  { id: DEFAULT_TEMPLATE, name: 'Classic' },
  { id: 'stripe', name: 'Stripe' },
  { id: 'banner', name: 'Banner' },
  { id: 'compact', name: 'Compact' },
];

/**
 * The result is written into a `style` attribute, so nothing but `#` and six hex digits passes:
 * `#1075EB` becomes `#1075eb`, while `#fff` or `red` gives the fallback.
 */
const colourOr = (given: string | undefined, fallback: string) =>
  given && /^#[\da-f]{6}$/i.test(given) ? given.toLowerCase() : fallback;

/**
 * `accentFallback` steps in only for a missing accent. One that is present but malformed, even an
 * empty string, goes straight to the default.
 */
export function resolveSigColors(raw?: Partial<SignatureColours>, accentFallback?: string): SignatureColours {
  return {
    accent: colourOr(raw?.accent ?? accentFallback, DEFAULT_SIG_COLORS.accent),
    heading: colourOr(raw?.heading, DEFAULT_SIG_COLORS.heading),
    body: colourOr(raw?.body, DEFAULT_SIG_COLORS.body),
    disclaimer: colourOr(raw?.disclaimer, DEFAULT_SIG_COLORS.disclaimer),
  };
}

export function wrapSigDisclaimer(html: string, disclaimer: string, colour?: string): string {
  // Escaping has to come first, or the `<br>` tags would be escaped too and show up as text.
  const text = escapeHtml(disclaimer.trim()).replaceAll(/\r?\n/g, '<br>');
  const ink = colourOr(colour, DEFAULT_SIG_COLORS.disclaimer);
  const style = `margin-top:12px;max-width:520px;font:11px/1.45 Arial,Helvetica,sans-serif;color:${ink}`;
  // An empty `text` adds an empty string, so a blank disclaimer leaves no empty box behind.
  return html.trim() + (text && `<div class="vx-sig-disclaimer" style="${style}">${text}</div>`);
}

/**
 * The match ends at the first `</div>`. That is enough because the disclaimer's text was escaped
 * and cannot hold a div of its own.
 */
export const withoutDisclaimer = (html: string) =>
  html.replaceAll(/<div\b[^<>]*\bclass="vx-sig-disclaimer"[^<>]*>[^]*?<\/div>/g, '');
