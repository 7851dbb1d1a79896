/*
 * Lists the designs a document can have and turns a stored template id into the CSS classes that
 * draw it. The two are tied by the family name at the end of each id, which resolveTemplateClass
 * looks for as plain text. A renamed family therefore has to change in both places.
 */
import { lang } from '#core/language.ts';

export type DesignFamily = 'modern' | 'classic' | 'compact' | 'minimal' | 'executive' | 'monochrome';

export interface Design {
  /** Always ends in the family, which is how letters and contracts recover the house style. */
  id: string;
  family: DesignFamily;
  name: string;
  description: string;
  accent: string;
}

/** The designs on offer for one document type; the first is its default. */
export function getTemplateOptions(documentType: string): Design[] {
  // Built on every call, so names and descriptions come from lang at that moment, and adding the
  // ids below alters no shared object.
  const designs: Omit<Design, 'id'>[] = [
    {
      family: 'modern',
      name: lang('Modern', 'Kisasa'),
      description: lang('A band of your colour with soft cards', 'Utepe wa rangi yako na kadi laini'),
      accent: '#408dfb',
    },
    {
      family: 'executive',
      name: lang('Executive', 'Kiutendaji'),
      description: lang('A dark masthead and a bold total', 'Kichwa cheusi na jumla inayoonekana wazi'),
      accent: '#b8860b',
    },
    {
      family: 'classic',
      name: lang('Classic', 'Asili'),
      description: lang('Serif headings, double rules, a full grid', 'Vichwa rasmi, mistari miwili na jedwali kamili'),
      accent: '#1b2e5a',
    },
    {
      family: 'compact',
      name: lang('Compact', 'Finyu'),
      description: lang('Small, striped rows for long lists', 'Mistari midogo yenye milia kwa orodha ndefu'),
      accent: '#0f766e',
    },
    {
      family: 'minimal',
      name: lang('Minimal', 'Sahili'),
      description: lang('White space and hairlines', 'Nafasi wazi na mistari myembamba'),
      accent: '#475569',
    },
    {
      family: 'monochrome',
      name: lang('Ledger', 'Leja'),
      description: lang('Black and white, with a tax column', 'Nyeusi na nyeupe, yenye safu ya kodi'),
      accent: '#111111',
    },
  ];
  // For invoice the first id is invoice-modern.
  return designs.map((design) => Object.assign(design, { id: `${documentType}-${design.family}` }));
}

/**
 * Gives exactly one of minimal, classic or modern as the base, with ledger or executive put before
 * it where they apply. For example invoice-executive gives "tpl-executive tpl-modern", and
 * invoice-compact gives "tpl-classic".
 */
export function resolveTemplateClass(templateId: string): string {
  const id = templateId.trim().toLowerCase();
  const classes = [];
  // The word ledger counts only as the whole id, whereas monochrome may stand anywhere in it.
  if (id === 'ledger' || id.includes('monochrome')) classes.push('tpl-ledger');
  if (id.includes('executive')) classes.push('tpl-executive');

  // Anything not recognised, an empty id included, ends up as modern, so there is always a base
  // class.
  if (id.includes('minimal')) classes.push('tpl-minimal');
  else if (id.includes('classic') || id.includes('compact')) classes.push('tpl-classic');
  else classes.push('tpl-modern');
  return classes.join(' ');
}
