/*
 * Turns a stored signature into the complete set of values that a builder form edits, and those
 * values back into a design or a request to save. Gaps are filled on the way in, so the form meets
 * no undefined text, and again on the way out, because a field may have been emptied meanwhile.
 * Colours pass through `resolveSigColors` in both directions.
 */
import {
  DEFAULT_TEMPLATE,
  resolveSigColors,
  type Signature,
  type SignatureColours,
  type SignatureDesign,
  withoutDisclaimer,
} from '#contract/mail/signature.ts';
import type { BuiltSignature } from '#contract/mail/writing-requests.ts';
import { lang } from '#core/language.ts';
import { lighten } from '../reader/dark-paper.ts';

export type BuilderValues = ReturnType<typeof builderValues>;

export const signatureWord = () => lang('Signature', 'Sahihi');

/**
 * An empty name, template, full name or address falls back to its default, while an empty
 * disclaimer or picture stays empty.
 */
export function builderValues(mailbox: string, senderName: string, current: Partial<Signature> = {}) {
  const { kind = 'plain', html = '', fields = {} } = current;
  const { title = '', company = '', phone = '', website = '', extraLine = '' } = fields;
  return {
    name: current.name || signatureWord(),
    kind,
    isDefault: current.isDefault ?? false,
    disclaimer: current.disclaimer ?? '',
    templateId: current.templateId || DEFAULT_TEMPLATE,
    imageHtml: current.imageHtml ?? '',
    plainHtml: kind === 'plain' ? withoutDisclaimer(html) : '',
    colors: resolveSigColors(fields.colors, current.accentColor),
    person: {
      fullName: fields.fullName || senderName,
      email: fields.email || mailbox,
      title,
      company,
      phone,
      website,
      extraLine,
    },
  };
}

export function designOf(
  { templateId, person, imageHtml, disclaimer, ...values }: BuilderValues,
  mailbox: string,
): SignatureDesign {
  const colors = resolveSigColors(values.colors);
  // An address of blanks counts as none: "  " becomes the mailbox.
  const fields = { ...person, email: person.email.trim() || mailbox, colors };
  return { templateId, fields, colors, accentColor: colors.accent, imageHtml, disclaimer };
}

export function builtSignature(values: BuilderValues, mailboxEmail: string, current?: Signature): BuiltSignature {
  const { name, plainHtml: html, isDefault, kind } = values;
  // The id stays undefined for a new signature, and a name of blanks keeps the current one.
  return {
    id: current?.id,
    name: name.trim() || current?.name || signatureWord(),
    html,
    isDefault,
    mailboxEmail,
    kind,
    ...designOf(values, mailboxEmail),
  };
}

/** The lesser texts take paler shades of the heading's colour. */
export function applySigTextFamily(colours: SignatureColours): SignatureColours {
  return { ...colours, body: lighten(colours.heading, 0.25), disclaimer: lighten(colours.heading, 0.4) };
}
