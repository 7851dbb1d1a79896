/*
 * Plays one month of a small business through the screens, from sign-up to the closing reports,
 * once in each of two settings that differ in screen size, language and theme. One `owner` is
 * handed from step to step, and the records made by each step stay for the next.
 */
import { PHONE, test } from '#e2e/harness/test.ts';
import { fiscalise } from './fiscalising.ts';
import { readOperations, readReports } from './month-end.ts';
import { ownerAt } from './owner.ts';
import { swahiliPhrases } from './phrase-book.ts';
import { addBranchAndMember, finishWizard, importItems, payInCapital, signUp } from './setting-up.ts';
import { hireDriver, runAndPayPayroll } from './staffing.ts';
import {
  orderAndReceive,
  payRent,
  paySupplierInPart,
  printAndCollect,
  quoteAndInvoice,
  sellForCash,
} from './trading.ts';

/**
 * Steps run in the order written here, and later ones need the records of earlier ones: nothing
 * can be invoiced before stock is imported.
 */
const MONTH = {
  'sign up': signUp,
  'finish the wizard': finishWizard,
  'add a branch and a member': addBranchAndMember,
  'pay in capital': payInCapital,
  'import items': importItems,
  'order and receive stock': orderAndReceive,
  'pay the supplier in part': paySupplierInPart,
  'quote, invoice and send': quoteAndInvoice,
  'print and collect': printAndCollect,
  'sell for cash': sellForCash,
  'fiscalise the paid invoice': fiscalise,
  'pay the rent': payRent,
  'hire a driver': hireDriver,
  'run and pay the payroll': runAndPayPayroll,
  'read the reports': readReports,
  'read the operations': readOperations,
};

const WAYS = [
  { name: 'wide in English', viewport: { width: 1360, height: 860 }, language: 'en', theme: 'light' },
  { name: 'on a phone in Swahili', viewport: PHONE, language: 'sw', theme: 'dark' },
];

for (const { name, viewport, language, theme } of WAYS) {
  test.describe(name, () => {
    test.use({ viewport });

    test('a month in business adds up in every module', async ({ page, context, server }) => {
      test.setTimeout(480_000);
      const localStorage = [
        { name: 'vexla-lang', value: language },
        { name: 'vexla-theme', value: theme },
      ];
      // Stored before any page is opened, so that the sign-up screen already has the language and
      // theme.
      await context.setStorageState({ cookies: [], origins: [{ origin: server.url, localStorage }] });

      // Without phrases the English names are looked for as they stand.
      const owner = ownerAt(page, language === 'sw' ? swahiliPhrases() : undefined);
      for (const [title, step] of Object.entries(MONTH)) await test.step(title, () => step(owner, server));
    });
  });
}
