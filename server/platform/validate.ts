import * as v from 'valibot';
import { inWords } from '#contract/wording.ts';
import { refuse } from './refuse.ts';

const FAULTS: Partial<Record<string, string>> = { max_value: 'is too large', max_length: 'is too long' };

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
  const field = v.getDotPath(issue);
  if (!field) refuse(400, 'invalid_request', issue.message);
  // Valibot's own wording quotes the value received, which may be a secret.
  const isStockWording = issue.message.startsWith('Invalid ');
  const fault = issue.input === undefined ? 'is required' : (FAULTS[issue.type] ?? 'is not valid');
  return refuse(400, 'invalid_request', isStockWording ? `${spoken(field)} ${fault}.` : issue.message, { field });
}
