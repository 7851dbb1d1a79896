/** Of all kinds of document together. Apart from the schemas, so that pages can read it without loading them. */
export const DOCUMENT_STATUSES = [
  'draft',
  'sent',
  'issued',
  'partially_paid',
  'paid',
  'overdue',
  'voided',
  'accepted',
  'declined',
  'invoiced',
  'confirmed',
  'fulfilled',
  'cancelled',
  'approved',
  'received',
] as const;
