/*
 * Pins down the rules that fill in a document: the design it starts with, how an address is split,
 * whose signature fits a name, which interview questions remain, and what the wizard sends. The
 * first groups call pure functions with small settings or lists. The wizard groups build a state
 * with createWizard, change its signals or call setDetail, and then read the details or what
 * buildInput makes of them.
 */
import { expect, test } from 'vitest';
import { splitAddress, startingDesign } from './letterhead-settings.ts';
import { signatureForName, signersIn } from './signature-match.ts';
import { interviewOf } from './smart/interview.ts';
import { buildInput, createWizard, setDetail } from './wizard/wizard-state.ts';

// The second row finds its default under the category's key, not under reference_letter. In the
// third, the receipt template beats the saved 'formal', and the last part of 'receipt-modern'
// names the design. The fourth ends in two words that must be recognised together, because
// 'balance' alone is no known family.
test.each([
  [{}, 'vexla_classic'],
  [{ filingProDefaults: { corporate_letters: { template: 'formal' } } }, 'formal'],
  [
    {
      filingProDefaults: { reference_letter: 'formal' },
      templateSettings: { perDoc: { receipt: { template: 'receipt-modern' } } },
    },
    'modern',
  ],
  [{ templateSettings: { perDoc: { invoice: { template: 'invoice-executive-balance' } } } }, 'executive_balance'],
])('the settings %j start a letter on %s', (settings, design) => {
  expect(startingDesign(settings, 'reference_letter')).toBe(design);
});

test('an address is split for the seal', () => {
  // The box phrase goes first, together with the comma before it. That leaves 'Plot 5, Sinza, Dar
  // es Salaam', whose last part is a known town and becomes the city.
  expect(splitAddress('Plot 5, Sinza, P.O. Box 12, Dar es Salaam')).toEqual({
    address: 'Plot 5, Sinza',
    poBox: '12',
    city: 'Dar es Salaam',
  });
});

// 'Asha Mushi' fits although the middle name is missing, and case and double spaces do not matter.
// 'Asha' fits both people, so neither signature is used, and an empty name fits nobody.
test.each([
  ['Asha Mushi', 'first'],
  ['asha  kileo', 'second'],
  ['Asha', ''],
  ['', ''],
])('the signature of "%s" is "%s"', (name, image) => {
  const people = [
    { name: 'Asha Juma Mushi', signatureImage: 'first' },
    { name: 'Asha Kileo', signatureImage: 'second' },
  ];
  expect(signatureForName(name, people)).toBe(image);
});

test("a template's signature is never taken for that of the company's signatory", () => {
  // Neema is named but has no image, so she is not among the signers, and Juma's image must not be
  // given to her.
  const stored = [{ signatureName: 'Neema' }, { signatureName: 'Juma', signatureImageUrl: 'of Juma' }];
  expect(signatureForName('Neema', signersIn(stored))).toBe('');
  expect(signatureForName('Juma', signersIn(stored))).toBe('of Juma');
  // An image without a name goes to the first name found in the sources, here Neema.
  expect(signersIn([{ signatureName: 'Neema' }, { signatureImageUrl: 'unnamed' }])).toEqual([
    { name: 'Neema', signatureImage: 'unnamed' },
  ]);
});

test('an interview drops what is known or repeated, and keeps the required questions', () => {
  const asked = [
    { key: 'q1', label: "What is the company's TIN?", required: true },
    { key: 'q2', label: 'Date of the letter', required: true },
    ...['colour', 'size', 'SIZE', 'weight'].map((key) => ({ key, label: key })),
    { key: 'loanAmount', label: 'Loan amount', required: true },
    'nonsense',
  ];
  // The known TIN and the letter's date are dropped although required, 'SIZE' counts as a repeat
  // of 'size', and the plain string is no question. The required loanAmount moves ahead of the
  // optional ones, and 'weight' is left out.
  const questions = interviewOf(asked, [{ label: 'TIN', value: '1', asks: 'company tin' }]);
  expect(questions.map(({ key }) => key)).toEqual(['loanAmount', 'colour', 'size']);
});

test("a subject typed in the wizard replaces the heading of the smart create's draft, which is of its own type", () => {
  const wizard = createWizard({
    documentId: 'fp1',
    documentType: 'general_corporate_letter',
    status: 'draft',
    createdAt: '2026-03-01',
    input: { aiGeneratedHeading: 'OFFICE MOVE', body: 'We are moving.' },
  });
  expect(wizard.details.value.subject).toBe('OFFICE MOVE');
  wizard.details.value = { ...wizard.details.value, subject: 'NEW OFFICE' };
  const draft = { aiGeneratedHeading: 'NEW OFFICE', body: 'We are moving.' };
  expect(buildInput(wizard)).toMatchObject(draft);
  // Under another type the heading and body are sent as undefined, yet the wizard must still hold
  // them, because switching back brings both into the input again.
  wizard.documentType.value = 'bank_account_letter';
  expect(buildInput(wizard)).toMatchObject({ aiGeneratedHeading: undefined, body: undefined });
  wizard.documentType.value = 'general_corporate_letter';
  expect(buildInput(wizard)).toMatchObject(draft);
});

test.each([
  ['loan_application_letter', { amount: '5000000', purpose: 'Stock' }, 'CRDB Bank'],
  ['loan_application_resolution', { purpose: 'Stock' }, undefined],
])('as a %s, a stored loan letter keeps %j and the recipient %s', (documentType, kept, institution) => {
  const loan = { amount: '5000000', purpose: 'Stock' };
  const wizard = createWizard({
    documentId: 'fp1',
    documentType: 'loan_application_letter',
    status: 'draft',
    createdAt: '2026-03-01',
    input: { loan, recipient: { institution: 'CRDB Bank' } },
  });
  // Changing the type filters what was stored: the resolution loses the amount and the recipient,
  // while the letter keeps both. The two loan details that were not stored come out as empty
  // strings.
  wizard.documentType.value = documentType;
  expect(buildInput(wizard).loan).toEqual({ ...kept, projectActivity: '', lenderName: '' });
  expect(buildInput(wizard).recipient?.institution).toBe(institution);
});

// The bank follows the recipient as long as both hold the same name. In the second row they
// already differ, so the bank stays as it was entered.
test.each([
  ['NMB Bank', 'CRDB Bank'],
  ['NBC Bank', 'NBC Bank'],
])('with the recipient, the bank %s becomes %s', (bankName, expected) => {
  const wizard = createWizard();
  wizard.details.value = { recipientInstitution: 'NMB Bank', bankName };
  setDetail(wizard, 'recipientInstitution', 'CRDB Bank');
  expect(wizard.details.value.bankName).toBe(expected);
});
