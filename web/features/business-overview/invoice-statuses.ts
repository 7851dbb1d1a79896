import { inWords } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import type { Tone } from '#ui/theme/tone.ts';

interface StatusWords {
  label: string;
  tone: Tone;
  /** What last happened to an invoice in this status. */
  event: string;
}

export function statusWords(status = 'draft'): StatusWords {
  const updated = lang('Updated', 'Imesasishwa');
  const known: Partial<Record<string, StatusWords>> = {
    paid: { label: lang('Paid', 'Imelipwa'), tone: 'success', event: lang('Payment received', 'Malipo yamepokelewa') },
    sent: { label: lang('Sent', 'Imetumwa'), tone: 'info', event: lang('Invoice sent', 'Ankara imetumwa') },
    overdue: {
      label: lang('Overdue', 'Imechelewa'),
      tone: 'danger',
      event: lang('Invoice overdue', 'Ankara imechelewa'),
    },
    draft: { label: lang('Draft', 'Rasimu'), tone: 'warning', event: lang('Draft created', 'Rasimu imeundwa') },
    partially_paid: { label: lang('Part paid', 'Imelipwa sehemu'), tone: 'warning', event: updated },
    credited: { label: lang('Credited', 'Imepunguzwa'), tone: 'neutral', event: updated },
    voided: { label: lang('Voided', 'Imebatilishwa'), tone: 'warning', event: updated },
  };
  return known[status] ?? { label: inWords(status), tone: 'warning', event: updated };
}
