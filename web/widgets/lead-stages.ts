/*
 * Pairs six stages of a lead, through to won or lost, with English and Swahili labels.
 */
import { vocabulary } from '#ui/vocabulary.ts';

export const leadStages = vocabulary({
  lead: ['New Lead', 'Mtarajiwa Mpya'],
  qualified: ['Qualified', 'Amehakikiwa'],
  proposal: ['Proposal', 'Pendekezo'],
  negotiation: ['Negotiation', 'Majadiliano'],
  won: ['Won', 'Amepatikana'],
  lost: ['Lost', 'Amepotea'],
});
