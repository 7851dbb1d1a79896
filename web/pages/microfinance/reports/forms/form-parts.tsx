/*
 * Holds the shape of a form and the building blocks its body is put together from. A
 * `FormDescriptor` is plain data plus a `body` function, which receives `FormFacts` and returns
 * sections made of grids, paragraphs, writing boxes and tables. Labels travel as an English and
 * Swahili pair and are resolved by `lang` at rendering time. Values that are missing from the
 * facts keep their label, so the same form can be printed partly filled in.
 */
import type { ComponentChildren } from 'preact';
import { calendarDay } from '#contract/calendar-day.ts';
import { clientDisplayName } from '#contract/microfinance/clients/client.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import type { Branding } from '#features/microfinance/papers/branding.ts';
import { PaperTable, type PaperTableProps, paperText } from '#features/microfinance/papers/paper-table.tsx';
import { frequencies, purposes } from '#features/microfinance/terms.ts';
import type { Words } from '../catalogue/builders.ts';
import { officerOf } from '../report-records.ts';
import type { FormLoan, FormRecord } from './form-record.ts';

/**
 * The loaded record together with the branding, which is fetched separately and joined to it
 * before a form is rendered.
 */
export type FormFacts = FormRecord & { branding: Branding };

export interface FormDescriptor {
  id: string;
  category: 'customer' | 'loan' | 'guarantor' | 'collateral' | 'bank';
  title: Words;
  /** Every form needs a client. */
  requires?: 'loan';
  /** What the client signs to. It stays on the page of the signatures. */
  declaration?: Words;
  /**
   * Names from the `signers` vocabulary of the form paper. Left out, the client and the officer
   * sign.
   */
  signatures?: string[];
  body: (facts: FormFacts) => ComponentChildren[];
}

export type Entry = readonly [english: string, swahili: string, value: string | number | null | undefined];

/** Room for handwriting. */
export const BLANK = '_'.repeat(20);

/**
 * Only null and undefined become empty text. Zero is a real amount and is formatted.
 */
export const money = (amount: number | null | undefined) => (amount == null ? '' : formatMoney(amount));

export function section(english: string, swahili: string, ...parts: ComponentChildren[]) {
  return (
    <div class="mf-form-section">
      <h3 class="mf-rpt-section-title">{lang(english, swahili)}</h3>
      {parts}
    </div>
  );
}

/**
 * `BLANK` is recognised by comparing the value: the entry is then marked with `data-blank` and its
 * underscores are not printed. Other values, missing ones included, go through `paperText`. An
 * undefined `data-blank` leaves the attribute out altogether.
 */
export function grid(entries: readonly Entry[]) {
  return (
    <dl class="mf-form-grid">
      {entries.map(([english, swahili, value]) => (
        <div data-blank={value === BLANK || undefined}>
          <dt>{lang(english, swahili)}</dt>
          <dd>{value === BLANK ? '' : paperText(value)}</dd>
        </div>
      ))}
    </dl>
  );
}

export const para = (english: string, swahili: string) => <p class="mf-form-para">{lang(english, swahili)}</p>;

export const writingBox = (english: string, swahili: string) => <div class="mf-form-box">{lang(english, swahili)}</div>;

/** With nothing on file it has `blankRows` empty rows, to be filled in by hand. */
export function formTable({ columns, rows }: PaperTableProps, blankRows = 2) {
  // The filler rows hold no cells at all, only their count matters. An undefined `blankRows` also
  // takes the default of 2, which lets callers pass on an optional argument.
  const shown = rows.length > 0 ? rows : Array.from({ length: blankRows }, () => []);
  return (
    <div class="mf-form-tbl" data-blank={rows.length === 0 || undefined}>
      <PaperTable columns={columns} rows={shown} />
    </div>
  );
}

/**
 * When there is a loan its officer is named, even if the client is assigned to somebody else.
 */
export const officerName = ({ data, loan, client }: FormRecord) =>
  data.userName(loan ? officerOf(loan) : (client.loanOfficerUserId ?? undefined));

export function partiesOf(record: FormRecord): Entry[] {
  return [
    ['Loan #', 'Mkopo Na.', record.loan?.loanNumber],
    ['Client #', 'Mteja Na.', record.client.clientNumber],
    ['Client name', 'Jina la Mteja', clientDisplayName(record.client)],
    ['Loan officer', 'Jina la Afisa Mkopo', officerName(record)],
  ];
}

/**
 * Accepts null, in which case the labels still print and the values stay empty.
 */
export function loanTerms(loan: FormLoan | null) {
  // The count and the frequency are joined into one value, such as 12 followed by the dot and the
  // label of the frequency. Without a loan it is null rather than a text with holes.
  const instalments = loan && `${loan.totalInstallments} · ${frequencies.label(loan.installmentFrequency)}`;
  return section(
    'Loan Terms',
    'Masharti ya Mkopo',
    grid([
      ['Product', 'Bidhaa', loan?.productName],
      ['Principal', 'Mtaji', money(loan?.principalAmount)],
      ['Interest a year', 'Riba kwa mwaka', loan && `${loan.interestRatePerAnnum}%`],
      ['Instalments', 'Awamu', instalments],
      ['Instalment amount', 'Kiasi cha awamu', money(loan?.installmentAmount)],
      ['Purpose', 'Madhumuni', loan?.purpose && purposes.label(loan.purpose)],
      ['Disbursed', 'Iliyotolewa', calendarDay(loan?.disbursedAt)],
      ['Maturity', 'Mwisho', calendarDay(loan?.maturityDate)],
      ['Outstanding', 'Deni', money(loan?.outstandingPrincipal)],
    ]),
  );
}
