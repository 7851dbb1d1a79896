import * as v from 'valibot';
import { inWords, type Words } from '#contract/wording.ts';
import { refuse } from './refuse.ts';

const FAULTS = {
  missing: ['is required', 'haijajazwa'],
  max_value: ['is too large', 'ni kubwa mno'],
  max_length: ['is too long', 'ni ndefu mno'],
  other: ['is not valid', 'si sahihi'],
} as const;

/** Fields that people fill in often, as their forms call them. */
const FIELDS: Partial<Record<string, string>> = {
  address: 'anwani',
  amount: 'kiasi',
  branch: 'tawi',
  customer: 'mteja',
  date: 'tarehe',
  description: 'maelezo',
  'due date': 'tarehe ya mwisho',
  email: 'barua pepe',
  'end date': 'tarehe ya mwisho',
  'full name': 'jina kamili',
  item: 'bidhaa',
  lines: 'mistari',
  message: 'ujumbe',
  name: 'jina',
  notes: 'maelezo',
  password: 'nenosiri',
  phone: 'simu',
  'phone number': 'namba ya simu',
  price: 'bei',
  quantity: 'idadi',
  reason: 'sababu',
  'start date': 'tarehe ya kuanza',
  status: 'hali',
  supplier: 'msambazaji',
  text: 'maandishi',
  title: 'kichwa',
  'unit price': 'bei',
  vendor: 'msambazaji',
};

/** `lines.0.unitPrice` reads "Unit price", and `customerId` "Customer". */
function spoken(path: string): string {
  const name = path.split('.').findLast((part) => /\D/u.test(part)) ?? path;
  const words = name
    .replace(/(?<=\w)(?:Tzs|Ids?)$/u, '')
    .replaceAll(/([a-z\d])([A-Z])/gu, '$1 $2')
    .replaceAll(/\b[A-Z](?=[a-z])/gu, (letter) => letter.toLowerCase());
  return inWords(words);
}

/** Refuses with 400, naming the first field at fault. */
export function validate<Output>(schema: v.GenericSchema<unknown, Output>, input: unknown): Output {
  const result = v.safeParse(schema, input, { abortEarly: true });
  if (result.success) return result.output;

  const [issue] = result.issues;
  const { message, type } = issue;
  const field = v.getDotPath(issue);
  // Valibot's own wording quotes the value received, which may be a secret.
  if (!field || !message.startsWith('Invalid '))
    refuse(400, 'invalid_request', [message, message], field ? { field } : {});
  const kind = type === 'max_value' || type === 'max_length' ? type : 'other';
  const [fault, kasoro] = FAULTS[issue.input === undefined ? 'missing' : kind];
  const name = spoken(field);
  const jina = FIELDS[name.toLowerCase()];
  const words: Words = [`${name} ${fault}.`, `${jina ? `Sehemu ya ${jina}` : 'Sehemu moja'} ${kasoro}.`];
  return refuse(400, 'invalid_request', words, { field });
}
