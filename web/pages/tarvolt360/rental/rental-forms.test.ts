/*
 * Runs four rental and clearing forms through `sentValues` and checks that the computed total is
 * among the values sent, although the input holds no total.
 */
import { expect, it } from 'vitest';
import { present } from '#ui/present.ts';
import { forms as clearingForms } from '../clearing/forms.tsx';
import type { Forms, FormValues } from '../forms/form-spec.ts';
import { sentValues } from '../forms/record-form.tsx';
import { forms as rentalForms } from './forms.tsx';

function sentBy(form: Forms[keyof Forms], values: FormValues): FormValues {
  const spec = form?.({});
  // A form without fields gives an empty object, which fails the match below instead of passing
  // unnoticed.
  return spec && 'fields' in spec ? sentValues(present(spec.fields), values) : {};
}

// A null quantity counts as one, so 9 stays 9. In the quotation only the first line counts, 2 ×
// 500 = 1000; the line marked expense adds nothing.
it.each([
  ['an extra', rentalForms.rentalExtra, { quantity: 3, unitAmount: 15_000 }, { totalAmount: 45_000 }],
  ['a charge without a quantity', clearingForms.clearingCharge, { quantity: null, unitAmount: 9 }, { totalAmount: 9 }],
  [
    'a quotation',
    clearingForms.clearingQuotation,
    { lines: 'Fee | 2 | 500\nFuel | 1 | 90 | other | expense' },
    { totalAmount: 1000 },
  ],
  ['a declaration', clearingForms.customsDeclaration, { dutyAmount: 25, vatAmount: 18 }, { totalTaxesAmount: 43 }],
])('%s is sent with its total', (_name, form, values, total) => {
  expect(sentBy(form, values)).toMatchObject(total);
});
