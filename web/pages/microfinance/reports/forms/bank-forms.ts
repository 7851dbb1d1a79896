/*
 * Builds the bodies of the papers that go to a bank or an employer: standing orders, salary
 * deductions, account checks and consents. A form's body function receives the facts about the
 * client, the loan and the institution and returns a list of sections. The date and sum of the
 * next payment are worked out from the loan's schedule in one place, which both the payment grid
 * and the employer's instruction use. BLANK marks an answer that the facts do not supply.
 */
import { calendarDay, formatDayFirst, today } from '#contract/calendar-day.ts';
import { clientDisplayName } from '#contract/microfinance/clients/client.ts';
import { sumBy } from '#contract/money.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { frequencies } from '#features/microfinance/terms.ts';
import {
  BLANK,
  type Entry,
  type FormDescriptor,
  type FormFacts,
  formTable,
  grid,
  money,
  para,
  section,
} from './form-parts.tsx';
import type { FormLoan } from './form-record.ts';

/**
 * The record supplies the name, national ID and phone, while the bank, branch and account number
 * are left open on the paper.
 */
function clientAccount({ client }: FormFacts) {
  return section(
    'Client’s Bank Account',
    'Akaunti ya Benki ya Mteja',
    grid([
      ['Account name', 'Jina la akaunti', clientDisplayName(client)],
      ['National ID', 'Kitambulisho', client.nationalId],
      ['Phone', 'Simu', formatPhone(client.phoneNumber)],
      ['Bank', 'Benki', BLANK],
      ['Branch', 'Tawi', BLANK],
      ['Account #', 'Akaunti #', BLANK],
    ]),
  );
}

/**
 * The next due date that lies ahead, and all that is owed by then where that is another sum than usual. Once the last one
 * has passed, the days are agreed by hand.
 */
function paymentDays(loan: FormLoan | null) {
  // With no loan or no schedule the list is empty. The payment then passes as usual, with no date
  // from a schedule and no sum of its own.
  const owed = loan?.schedule?.filter(({ status }) => status !== 'paid') ?? [];
  // A payment due today still counts as ahead. The first match is taken, so the schedule has to be
  // in order of due date.
  const ahead = owed.findIndex(({ dueDate }) => calendarDay(dueDate) >= today());
  // findIndex gives -1 both for an empty list and for one whose dates have all passed; the length
  // check tells the two apart.
  const isOver = owed.length > 0 && ahead < 0;
  // Takes the next payment together with any unpaid ones before it. With 100 due on 1 May, 1 June
  // and 1 July, and today 10 May, ahead is 1 and the slice holds May and June. If 30 has been paid
  // towards May, the sum is 170.
  const dueByThen = isOver ? owed : owed.slice(0, ahead + 1);
  const sum = money(sumBy(dueByThen, ({ total, totalPaid = 0 }) => total - totalPaid));
  // Compared as printed money, so amounts that look the same on paper count as equal. In the
  // example 170 differs from the usual 100 and is shown beside the date.
  const ownSum = owed.length > 0 && sum !== money(loan?.installmentAmount) && sum;
  return {
    first: dotted(isOver ? BLANK : formatDayFirst(owed[ahead]?.dueDate), ownSum),
    last: isOver ? BLANK : calendarDay(loan?.maturityDate),
    isUsual: !isOver && !ownSum,
  };
}

/**
 * Amount stays the usual installment; a different sum for the next payment appears in the First
 * payment row, next to its date.
 */
function payments({ loan, branding }: FormFacts) {
  const { first, last } = paymentDays(loan);
  return grid([
    ['Pay to', 'Mlipwaji', branding.name],
    ['Reference', 'Kumbukumbu', loan?.loanNumber],
    ['Amount', 'Kiasi', money(loan?.installmentAmount)],
    ['Frequency', 'Mzunguko', loan && frequencies.label(loan.installmentFrequency)],
    ['First payment', 'Malipo ya kwanza', first],
    ['Last payment', 'Malipo ya mwisho', last],
  ]);
}

function institutionAccounts({ branding }: FormFacts) {
  // The cells of a row follow the order of the five columns, so a new column needs a cell in both
  // rows.
  const accounts = {
    columns: [
      lang('Bank', 'Benki'),
      lang('Branch', 'Tawi'),
      lang('Account name', 'Jina'),
      lang('Account #', 'Akaunti #'),
      'SWIFT',
    ],
    rows: [
      ['NMB', '', branding.name, '', 'NMIBTZTZ'],
      ['CRDB', '', branding.name, '', 'CORUTZTZ'],
    ],
  };
  return section('MFI Bank Details', 'Akaunti za Taasisi', formTable(accounts));
}

/**
 * The mandate form spreads this list into its own, so a change here alters both forms.
 */
function standingOrder(facts: FormFacts) {
  const instruction = para(
    'Please pay the amount below from my account on each due date, until the last payment.',
    'Tafadhali lipeni kiasi kilicho hapa chini kutoka akaunti yangu kila tarehe ya malipo, hadi malipo ya mwisho.',
  );
  return [
    clientAccount(facts),
    section('Instruction', 'Agizo', instruction, payments(facts)),
    institutionAccounts(facts),
  ];
}

function mandate(facts: FormFacts) {
  return [
    ...standingOrder(facts),
    section(
      'For the Bank',
      'Kwa Matumizi ya Benki',
      para(
        'The account holder asks that this order be changed or cancelled only with the institution’s written consent.',
        'Mwenye akaunti anaomba agizo hili lisibadilishwe wala kufutwa bila ridhaa ya maandishi ya taasisi.',
      ),
      grid([
        ['Received by', 'Imepokelewa na', BLANK],
        ['Date', 'Tarehe', BLANK],
        ['Bank stamp', 'Muhuri wa benki', BLANK],
      ]),
    ),
  ];
}

/**
 * Falls back from the employer's name to the older-style field and then to the client's own
 * business, and both deduction forms share the result.
 */
function employment({ client }: FormFacts): Entry[] {
  return [
    ['Employer', 'Mwajiri', client.employerName || client.employer || client.businessName],
    ['Employee #', 'Namba ya mfanyakazi', client.employeeNumber],
  ];
}

function salaryDeduction(facts: FormFacts) {
  return [
    section('Employment', 'Ajira', grid([...employment(facts), ['Check #', 'Check namba', facts.client.checkNumber]])),
    section(
      'Authority to Deduct',
      'Idhini ya Makato',
      para(
        'I authorize my employer to deduct the amount below from my salary and pay it to the institution until my loan is repaid.',
        'Namruhusu mwajiri wangu kukata kiasi kilicho hapa chini kutoka mshahara wangu na kuilipa taasisi hadi mkopo wangu uishe.',
      ),
      payments(facts),
    ),
  ];
}

function employerDeduction(facts: FormFacts) {
  const { loan } = facts;
  const { first, last, isUsual } = paymentDays(loan);
  // What the client has paid already must not be taken off the next salary.
  const hasBegun = Boolean(loan?.paidInstallments);
  // The First payment row is left out only when the next payment is the usual sum and no
  // installment has been paid. After two paid installments it is there, because the disbursement
  // date under 'Effective from' no longer tells the employer where to start.
  const entries: Entry[] = [
    ...employment(facts),
    ['Salary check-off amount', 'Kiasi cha kukata', money(loan?.installmentAmount)],
    ...(isUsual && !hasBegun ? [] : ([['First payment', 'Malipo ya kwanza', first]] as const)),
    ['Effective from', 'Anza tarehe', calendarDay(loan?.disbursedAt)],
    ['End date', 'Mwisho', last],
  ];
  return [section('Employer Deduction Instruction', 'Maelekezo kwa Mwajiri', grid(entries))];
}

function verification(facts: FormFacts) {
  const request = para(
    'We request you confirm that the named account exists, that the account name matches, and that no adverse marker is on file.',
    'Tunaomba mthibitishe kuwa akaunti iliyotajwa ipo, na ina jina la mwenyewe na taarifa nyingine zinalingana.',
  );
  return [section('Bank Account Verification', 'Uthibitisho wa Akaunti', request), clientAccount(facts)];
}

/**
 * Takes no facts, as the wording is the same for everyone.
 */
function bankConsent() {
  const consent = para(
    'I authorize my bank to share my account information with this institution for loan assessment and monitoring purposes.',
    'Ninairuhusu benki yangu kuipa taasisi hii taarifa za akaunti yangu kwa madhumuni ya tathmini ya mkopo na ufuatiliaji.',
  );
  return [section('Client Bank Consent', 'Idhini ya Benki', consent)];
}

/**
 * The const assertion keeps 'bank' and 'loan' as exact values rather than plain strings, which
 * lets the spread copies fit a type that accepts only certain words.
 */
const REPAYING = { category: 'bank', requires: 'loan' } as const;
const WITH_EMPLOYER = { ...REPAYING, signatures: ['Client', 'Employer', 'Officer'] };

/**
 * The last three entries do not ask for a loan, and their bodies do not read one. A body that
 * starts to use the loan should come with the requirement.
 */
export const bankForms: FormDescriptor[] = [
  {
    ...REPAYING,
    id: 'bank_standing_order_mandate',
    title: ['Bank Standing Order', 'Standing Order ya Benki'],
    body: mandate,
  },
  { ...REPAYING, id: 'standing_order', title: ['Standing Order', 'Standing Order'], body: standingOrder },
  {
    ...WITH_EMPLOYER,
    id: 'salary_deduction',
    title: ['Salary Deduction', 'Makato ya Mshahara'],
    body: salaryDeduction,
  },
  {
    ...WITH_EMPLOYER,
    id: 'employer_deduction',
    title: ['Employer Deduction', 'Makato kwa Mwajiri'],
    body: employerDeduction,
  },
  { category: 'bank', id: 'bank_verification', title: ['Bank Verification', 'Uhakiki wa Benki'], body: verification },
  { category: 'bank', id: 'customer_bank_consent', title: ['Bank Consent', 'Ridhaa kwa Benki'], body: bankConsent },
  {
    category: 'bank',
    id: 'mfi_bank_details',
    title: ['Our Bank Details', 'Akaunti Zetu za Benki'],
    signatures: ['Officer'],
    // Wrapped in a list because a body returns several sections, even where there is just one.
    body: (facts) => [institutionAccounts(facts)],
  },
];
