/*
 * Pairs the English name of each checked detail with its Swahili. The English serves as the key
 * and as the shown wording, so renaming a key also changes what an English reader sees, and the
 * type of allowed names follows from the table.
 */
import type { Words } from '../wording.ts';

/** The Swahili of the details that the server checks. A detail's key is its English name. */
const SWAHILI = {
  'Accepted weight': 'Uzito uliokubaliwa',
  'Adjusted amount': 'Kiasi kilichorekebishwa',
  Crop: 'Zao',
  Date: 'Tarehe',
  Decision: 'Uamuzi',
  'Due date': 'Tarehe ya kuleta mavuno',
  'Expected output': 'Mavuno yanayotarajiwa',
  Farmer: 'Mkulima',
  'Farmer ID': 'Namba ya mkulima',
  'Farmer name': 'Jina la mkulima',
  'Gross weight': 'Uzito ghafi',
  'Input type': 'Aina ya pembejeo',
  'Intake reference': 'Kumbukumbu ya mapokezi',
  'Issue number': 'Namba ya pembejeo',
  'Net payable': 'Kiasi halisi cha kulipwa',
  'New status': 'Hali mpya',
  'Next follow-up': 'Ufuatiliaji ujao',
  'Price per unit': 'Bei kwa kipimo',
  Quantity: 'Idadi',
  Reference: 'Kumbukumbu',
  'Reject weight': 'Uzito uliokataliwa',
  Resolution: 'Suluhisho',
  Settlement: 'Malipo',
};

/**
 * Taken from the table's own keys, so a name without a Swahili entry does not compile.
 */
export type CheckedDetail = keyof typeof SWAHILI;

/**
 * English comes first and Swahili second: `Crop` gives `['Crop', 'Zao']`.
 */
export const detailNames = (key: CheckedDetail): Words => [key, SWAHILI[key]];
