import type { Term } from '#ui/vocabulary.ts';

/** As the law firm files a document, and as its client reads it. */
export const CASE_DOCUMENT_CATEGORIES = {
  pleading: ['Pleading', 'Hati ya madai'],
  evidence: ['Evidence', 'Ushahidi'],
  correspondence: ['Correspondence', 'Mawasiliano'],
  engagement: ['Engagement', 'Mkataba wa ada'],
  fee_share: ['Fee share', 'Mgao wa ada'],
  court_order: ['Court order', 'Amri ya mahakama'],
  other: ['Other', 'Nyingine'],
} satisfies Record<string, Term>;
