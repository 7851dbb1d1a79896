import { vocabulary } from '#ui/vocabulary.ts';

/** An event keeps its texts in English; these are for the reader of a page in Swahili. */
const SWAHILI = {
  'Activity marked paid': 'Shughuli imelipwa',
  'Activity moved to trash': 'Shughuli imehamishiwa Tupio',
  'Activity status changed': 'Hali ya shughuli imebadilishwa',
  'Expense marked paid': 'Matumizi yamelipwa',
  'Farming role assigned': 'Jukumu la kilimo limetolewa',
  'Kibarua moved to Trash': 'Kibarua amehamishiwa Tupio',
  'Paid activity edited': 'Shughuli iliyolipwa imehaririwa',
  'Paid edit submitted for approval': 'Badiliko la iliyolipwa linasubiri idhini',
  'Paid edit approval recorded': 'Idhini ya badiliko imerekodiwa',
  'Paid edit approved and applied': 'Badiliko limeidhinishwa na kutumika',
  'Payment requested': 'Malipo yameombwa',
  'Payment request approved and posted': 'Ombi la malipo limeidhinishwa na kuingizwa',
  'Payment request approved': 'Ombi la malipo limeidhinishwa',
  'Payment request auto-approved': 'Ombi la malipo limejiidhinisha',
  'Security setting changed': 'Sera ya usalama imebadilishwa',
  'Work log created': 'Kazi imerekodiwa',
  'Work log linked': 'Kazi imeunganishwa',
  'Work log updated': 'Rekodi ya kazi imesasishwa',
  'Work log approved': 'Kazi imeidhinishwa',
  'Work log disputed': 'Kazi imepingwa',
  'Work log deleted': 'Rekodi ya kazi imefutwa',
};

export const auditActions = vocabulary(
  Object.fromEntries(Object.entries(SWAHILI).map(([english, swahili]) => [english, [english, swahili]])),
);

export const auditedKinds = vocabulary({
  activity: ['Activity', 'Shughuli'],
  expense: ['Expense', 'Matumizi'],
  kibarua: ['Kibarua', 'Kibarua'],
  settings: ['Settings', 'Mipangilio'],
  work_log: ['Work log', 'Rekodi ya kazi'],
});
