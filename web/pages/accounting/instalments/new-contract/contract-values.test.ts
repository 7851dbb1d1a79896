/*
 * Checks the rules by which the form of a new contract is filled, checked and turned into a
 * request. The cases call the pure functions directly with small customer books and plans written
 * in place. Later steps of a case often build on the values an earlier call returned, as the form
 * does when it merges them.
 */
import { expect, it } from 'vitest';
import {
  blankContract,
  blankItem,
  goodsProblem,
  matchBuyer,
  otherNamesake,
  planTerms,
  requestBody,
  toldApart,
} from './contract-values.ts';

// The land row has an identifier but no description or price, so it is dropped and the category
// comes from the phones row.
it('sends only filled fields that the chosen terms call for', () => {
  const body = requestBody({
    ...blankContract(),
    pricingMethod: 'markup',
    markupPercent: 20,
    contractPrice: 900,
    intervalDays: 10,
    processingFee: 0,
    items: [
      { ...blankItem(), category: 'land', identifier: 'Plot 7' },
      { ...blankItem(), category: 'phones', description: ' Handset ', quantity: 0, unitCashPrice: 500 },
    ],
  });
  // A fee of 0 was given and is sent, while a quantity of 0 counts as blank and becomes 1.
  expect(body).toMatchObject({
    markupPercent: 20,
    processingFee: 0,
    category: 'phones',
    items: [{ description: 'Handset', quantity: 1 }],
  });
  // The first two were filled in but belong to other terms than markup and monthly; the rest are
  // null, empty or false.
  for (const name of ['contractPrice', 'intervalDays', 'depositAmount', 'notes', 'allowLowDeposit']) {
    expect(body).not.toHaveProperty(name);
  }
});

// An identifier alone does not make an item, a description alone makes an incomplete one, and a
// description with a price passes.
it.each([
  [{ identifier: 'SN-1' }, 'contract_items_required'],
  [{ description: 'Sofa' }, 'item_incomplete'],
  [{ description: 'Sofa', unitCashPrice: 1 }, undefined],
])('checks the item %o', (row, problem) => {
  expect(goodsProblem({ ...blankContract(), items: [{ ...blankItem(), ...row }] })).toBe(problem);
});

it('matches a buyer in any letter case and keeps a typed phone', () => {
  const typed = { ...blankContract(), customerName: 'ASHA juma', customerPhone: '0713' };
  const asha = { customerId: 'cust-1', displayName: 'Asha Juma', phone: '0754', address: 'Sinza' };
  expect(matchBuyer(typed, [asha])).toMatchObject({
    customerId: 'cust-1',
    customerPhone: '0713',
    customerAddress: 'Sinza',
  });
  // Once linked to the customer, a phone that differs from theirs points to a namesake, and their
  // own number does not.
  const matched = { ...typed, customerId: 'cust-1' };
  expect(otherNamesake(matched, [asha])).toBe(asha);
  expect(otherNamesake({ ...matched, customerPhone: '0754' }, [asha])).toBeUndefined();
});

it('gives a corrected buyer their own contact details, and none of the former one', () => {
  const asha = { customerId: 'cust-1', displayName: 'Asha Juma', phone: '0754', address: 'Sinza' };
  const book = [asha, { customerId: 'cust-2', displayName: 'Baraka Moyo', phone: '0713' }];
  const first = { ...blankContract(), customerName: 'Asha Juma' };
  const filled = { ...first, ...matchBuyer(first, book), customerNationalId: '1985' };
  const theirs = { customerNationalId: '', customerAddress: '' };
  // The phone and address still equal those of the first buyer, so they give way: the phone to the
  // new buyer's, the address to an empty text as that customer has none.
  expect(matchBuyer({ ...filled, customerName: 'Baraka Moyo' }, book)).toMatchObject({
    ...theirs,
    customerPhone: '0713',
  });
  // Nobody in the book has this name, so the former buyer's details go and nothing replaces them.
  expect(matchBuyer({ ...filled, customerName: 'Neema' }, book)).toMatchObject({ ...theirs, customerPhone: '' });
  // The address is the namesake's and is emptied, while the email was typed for this buyer and
  // stays.
  expect(toldApart({ ...filled, customerPhone: '0655', customerEmail: 'own@x.test' }, asha)).toEqual({
    customerId: '',
    customerName: 'Asha Juma (0655)',
    customerEmail: 'own@x.test',
    customerAddress: '',
  });
});

it('takes over from the plan chosen before, and keeps what was typed', () => {
  const open = { name: '', notes: '', category: 'any', status: 'active', frequency: 'monthly' } as const;
  const dear = { ...open, planId: '1', pricingMethod: 'markup', markupPercent: 20, minimumDepositPercent: 25 } as const;
  const plain = { ...open, planId: '2', pricingMethod: 'markup' } as const;
  const typed = {
    ...blankContract(),
    installmentCount: 9,
    items: [{ ...blankItem(), description: 'Sofa', unitCashPrice: 400_000 }],
  };
  const first = { ...typed, ...planTerms(typed, dear) };
  // The deposit is 25% of the cash total of 400,000. The 9 instalments stay because the plan sets
  // no count.
  expect(first).toMatchObject({ markupPercent: 20, depositAmount: 100_000, installmentCount: 9 });
  // The 20 and the 100,000 came from the former plan and are cleared; the 9 did not, so it is
  // kept.
  expect(planTerms(first, plain, dear)).toMatchObject({
    markupPercent: null,
    depositAmount: null,
    installmentCount: 9,
  });
});
