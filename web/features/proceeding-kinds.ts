import type { Term } from '#ui/vocabulary.ts';

/** The kinds that every law firm has, as it lists a proceeding and as its client reads it. */
export const PROCEEDING_KINDS = {
  mention: ['Mention', 'Kutajwa'],
  hearing: ['Hearing', 'Usikilizwaji'],
  ruling: ['Ruling', 'Uamuzi'],
  judgement: ['Judgement', 'Hukumu'],
  mediation: ['Mediation', 'Usuluhishi'],
  adjournment: ['Adjournment', 'Kuahirishwa'],
} satisfies Record<string, Term>;
