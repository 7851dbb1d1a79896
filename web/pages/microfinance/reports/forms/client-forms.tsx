/*
 * Builds the papers that describe a client: the KYC form, the profile and the ID card. Small
 * functions each turn part of the client's record into a titled section, and the forms put these
 * together in their own order, so a row added to a shared section shows up in each form that uses
 * it. Single answers go into a grid, while lists such as assets, dependants and savings first pass
 * through the catalogue's table helper. Coded values are turned into words on the way.
 */
import { calendarDay, today } from '#contract/calendar-day.ts';
import { clientDisplayName } from '#contract/microfinance/clients/client.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { lang } from '#core/language.ts';
import {
  employmentStatuses,
  genders,
  maritalStatuses,
  propertyKinds,
  relationships,
} from '#features/microfinance/client-terms.ts';
import { savingsKinds } from '#features/microfinance/office-terms.ts';
import { statusLook } from '#features/microfinance/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { table } from '../catalogue/builders.ts';
import { addressOf } from '../catalogue/clients.ts';
import { LOAN } from '../catalogue/columns.ts';
import { type FormDescriptor, type FormFacts, formTable, grid, money, para, section } from './form-parts.tsx';
import type { FormClient } from './form-record.ts';

/**
 * A missing value is handed back unchanged, so the word list is asked only about a real one.
 */
const worded = (words: { label: (value: string) => string }, value: string | null | undefined) =>
  value && words.label(value);

function ageFromDob(dateOfBirth: string | null | undefined): string {
  const [born, day] = [calendarDay(dateOfBirth), today()];
  // Takes the difference in years, less one while this year's birthday is still to come. Born
  // 1990-08-15 and printed on 2024-05-10, the client gets 34 - 1 = 33, because '05-10' sorts
  // before '08-15'. This relies on days written as year, month, day with leading zeros.
  const age = Number(day.slice(0, 4)) - Number(born.slice(0, 4)) - Number(day.slice(5) < born.slice(5));
  // Without the check on born, a missing date would count as year 0 and give an age of some two
  // thousand. An age of 0 and a birth date in the future are left out as well.
  return born && age > 0 ? String(age) : '';
}

/**
 * Shared by the KYC form and the profile. The age is worked out afresh from the birth date, so it
 * is right for the day of printing.
 */
export function personalDetails(client: FormClient) {
  return section(
    'Personal Details',
    'Taarifa Binafsi',
    grid([
      ['Full name', 'Jina kamili', clientDisplayName(client)],
      ['National ID', 'Kitambulisho', client.nationalId],
      ['Gender', 'Jinsia', worded(genders, client.gender)],
      ['Date of birth', 'Tarehe ya kuzaliwa', calendarDay(client.dateOfBirth)],
      ['Age', 'Umri', ageFromDob(client.dateOfBirth)],
      ['Marital status', 'Hali ya ndoa', worded(maritalStatuses, client.maritalStatus)],
      ['Phone', 'Simu', formatPhone(client.phoneNumber)],
      ['Email', 'Barua pepe', client.email],
      ['Address', 'Anwani', addressOf(client)],
    ]),
  );
}

/**
 * The employer and the client's own business have separate rows here, so one does not stand in for
 * the other as it does on the deduction forms.
 */
export function livelihood(client: FormClient) {
  return section(
    'Work and Income',
    'Kazi na Kipato',
    grid([
      ['Employment', 'Ajira', worded(employmentStatuses, client.employmentStatus)],
      ['Occupation', 'Kazi', client.occupation],
      ['Monthly income', 'Kipato cha mwezi', money(client.monthlyIncome)],
      ['Employer', 'Mwajiri', client.employerName || client.employer],
      ['Business', 'Biashara', client.businessName],
      ['Business licence', 'Leseni ya biashara', client.businessLicenseNumber],
    ]),
  );
}

/**
 * Part of the KYC form but not of the profile, which lists dependants and references instead.
 */
export function nextOfKin(client: FormClient) {
  return section(
    'Next of Kin',
    'Ndugu wa Karibu',
    grid([
      ['Name', 'Jina', client.nextOfKinName],
      ['Relationship', 'Uhusiano', worded(relationships, client.nextOfKinRelationship)],
      ['Phone', 'Simu', formatPhone(client.nextOfKinPhone)],
      ['Address', 'Anwani', client.nextOfKinAddress],
      ['National ID', 'Kitambulisho', client.nextOfKinId],
    ]),
  );
}

/**
 * Takes all the facts rather than the client alone, because the table helper also needs the report
 * data.
 */
export function possessions({ data, client }: FormFacts) {
  // A client with no recorded assets gets a table without rows instead of an error; the debts
  // below are treated the same way.
  const assets = table(data, client.assets ?? [], [
    ['Asset', 'Mali', (asset) => asset.description],
    ['Type', 'Aina', (asset) => propertyKinds.label(asset.assetType)],
    ['Value', 'Thamani', (asset) => money(asset.estimatedValue)],
  ]);
  const debts = table(data, client.liabilities ?? [], [
    ['Creditor', 'Mdai', (debt) => debt.creditor],
    ['Monthly payment', 'Malipo ya mwezi', (debt) => money(debt.monthlyPayment)],
    ['Outstanding', 'Deni', (debt) => money(debt.outstandingAmount)],
  ]);
  return section('Assets and Liabilities', 'Mali na Madeni', formTable(assets), formTable(debts));
}

function kycForm({ client }: FormFacts) {
  // Keeps 'not asked' apart from 'no'. A stored false gives the word for no, while null or
  // undefined gives false, which the rows below turn into an empty answer.
  const answer = (isSo: boolean | null | undefined) => isSo != null && (isSo ? WORDS.yes() : WORDS.no());
  // The ID documents are counted without a fallback, unlike the client's other lists, so the
  // record must carry a list even when it is empty; the count is then 0.
  return [
    personalDetails(client),
    livelihood(client),
    nextOfKin(client),
    section(
      'Due Diligence',
      'Uhakiki',
      grid([
        ['KYC status', 'Hali ya KYC', client.kycStatus && statusLook(client.kycStatus).label],
        ['Source of funds', 'Chanzo cha fedha', client.sourceOfFunds],
        ['Politically exposed', 'Mwenye wadhifa wa kisiasa', answer(client.isPep) || ''],
        ['Credit bureau consent', 'Ridhaa ya CRB', answer(client.crbConsentGiven) || ''],
        ['ID documents on file', 'Vitambulisho vilivyopo', client.idDocuments.length],
        ['Last review', 'Ukaguzi wa mwisho', calendarDay(client.kycReviewedAt)],
      ]),
    ),
  ];
}

function profileSummary(facts: FormFacts) {
  const { data, client } = facts;
  // The client's record is not asked for its loans; they are picked out of the loaded report data,
  // so a loan absent from that data is absent from the profile too.
  const loans = data.loans.filter(({ clientId }) => clientId === client.clientId);
  // A dependant's age follows the same rule as the client's, so a baby under one year has an empty
  // age.
  const dependants = table(data, client.dependents ?? [], [
    ['Name', 'Jina', (person) => person.fullName],
    ['Relationship', 'Uhusiano', (person) => relationships.label(person.relationship)],
    ['Age', 'Umri', (person) => ageFromDob(person.dateOfBirth)],
  ]);
  const references = table(data, client.characterReferences ?? [], [
    ['Name', 'Jina', (person) => person.fullName],
    ['Relationship', 'Uhusiano', (person) => relationships.label(person.relationship)],
    ['Phone', 'Simu', (person) => formatPhone(person.phoneNumber)],
  ]);
  const savings = table(data, client.savingsAccounts ?? [], [
    ['Account #', 'Akaunti #', (account) => account.accountNumber],
    ['Type', 'Aina', (account) => savingsKinds.label(account.accountType)],
    ['Balance', 'Salio', (account) => money(account.balance)],
  ]);
  // Uses the catalogue's columns as they are, so headings and values match the loan reports that
  // share them.
  const loanColumns = [LOAN.number, LOAN.product, LOAN.disbursed, LOAN.principal, LOAN.outstanding, LOAN.status];
  return [
    personalDetails(client),
    livelihood(client),
    section('Loans', 'Mikopo', formTable(table(data, loans, loanColumns), 1)),
    section('Savings', 'Akiba', formTable(savings, 1)),
    possessions(facts),
    section('Dependants', 'Wategemezi', formTable(dependants)),
    section('Character References', 'Watu Wanaomfahamu', formTable(references)),
  ];
}

/**
 * Draws the card as its own markup instead of a section. Where there is no photo the frame stays
 * and just the image is left out, which keeps room for one.
 */
function idCard({ client, data, branding, photo }: FormFacts) {
  const card = (
    <div class="mf-id-card">
      <div class="mf-id-band">
        <b>{branding.name}</b>
        <span>{lang('Client ID', 'Kitambulisho cha Mteja')}</span>
      </div>
      <div class="mf-form-photo">{photo && <img src={photo} alt="" />}</div>
      <div>
        <b>{clientDisplayName(client)}</b>
        {grid([
          ['Client #', 'Mteja Na.', client.clientNumber],
          ['Phone', 'Simu', formatPhone(client.phoneNumber)],
          ['Branch', 'Tawi', data.branchName(client.branchId)],
          ['Status', 'Hali', statusLook(client.status).label],
        ])}
      </div>
    </div>
  );
  // The cutting hint stands beside the card, not inside it, so it is not part of what is cut out.
  return [card, para('Cut along the edge.', 'Kata kufuata ukingo.')];
}

/**
 * None of these forms asks for a loan, and their bodies do not read the loan fact, so they also
 * work for a client who has yet to borrow.
 */
export const clientForms: FormDescriptor[] = [
  {
    id: 'customer_kyc',
    category: 'customer',
    title: ['KYC Form', 'Fomu ya KYC'],
    declaration: [
      'I confirm that these details are true, and I will tell the institution when any of them changes.',
      'Nathibitisha kuwa taarifa hizi ni za kweli, na nitaijulisha taasisi yoyote kati yake ikibadilika.',
    ],
    body: kycForm,
  },
  { id: 'customer_profile_summary', category: 'customer', title: ['Profile', 'Wasifu'], body: profileSummary },
  {
    id: 'id_card',
    category: 'customer',
    title: ['ID Card', 'Kadi ya Utambulisho'],
    signatures: ['Client signature', 'Officer signature', 'Manager signature'],
    body: idCard,
  },
];
