/*
 * Turns a parsed file into a plan and, when asked, carries it out. Planning converts the rows and
 * collects the issues without sending anything; the plan's send function keeps the converted rows
 * and makes the requests later. Contacts and items follow different routes to the server, but both
 * end in the same report, where rows rejected during planning are added to those that failed in
 * sending.
 */
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { changedBy, problemLines, serverProblem } from '#features/item-import/import-report.ts';
import { ITEM_HEADINGS } from '#features/item-import/item-columns.ts';
import { type ImportItem, RowFault, rowsToItems } from '#features/item-import/rows-to-items.ts';
import { askForSecondStock } from '#features/item-import/second-stock.ts';
import { sendItems } from '#features/item-import/send-items.ts';
import { itemsWithTax } from '#features/item-import/taxed-items.ts';
import { startingLocation, stockLocations } from '#features/stock-locations/stock-locations.ts';
import { PEOPLE_HEADINGS, rowsToContacts } from '#widgets/contact-import/rows-to-contacts.ts';
import type { ImportIssue, ParsedFile } from '#widgets/data-import/import-spec.ts';
import { sendInPortions } from '#widgets/data-import/send-in-portions.tsx';
import { unusedText } from '#widgets/data-import/unused-columns.ts';

export type ImportKind = 'contacts' | 'inventory';

/**
 * Keyed by the import kinds, so a new kind needs an entry here as well as in planImport.
 */
export const NEEDED_HEADINGS = { contacts: PEOPLE_HEADINGS, inventory: ITEM_HEADINGS };

export interface ImportReport {
  /**
   * For items this is what changedBy makes of the server's counts; for contacts it is the server's
   * own number.
   */
  imported: number;
  /**
   * Includes the rows that were never sent because planning rejected them.
   */
  skipped: number;
  /** Why rows were skipped, a line for each reason. */
  reasons: string[];
}

/**
 * Nothing is sent until send is called, so a plan can be made just to look at its count and
 * issues.
 */
interface ImportPlan {
  /** How many records will be sent. */
  count: number;
  issues: ImportIssue[];
  /** Names the columns that are left out. */
  unused?: string;
  /** Imports the other rows into the module that owns their kind of record. */
  send: () => Promise<Result<ImportReport>>;
}

/**
 * Given to rowsToItems for a location named in the file. It has no way to return a place, so it
 * always throws, with the location's text in the message.
 */
function placeUnknown(text: string): never {
  throw new RowFault(
    lang(
      `Location (${text}) can only be chosen in Inventory → Import`,
      `Eneo (${text}) huchaguliwa kwenye Stoki → Ingiza tu`,
    ),
  );
}

/**
 * The row is turned into a number because problemLines is given numbered problems.
 */
const problemsOf = (issues: ImportIssue[]) =>
  issues.map(({ row, message }) => ({ row: Number(row), problem: message }));

/**
 * The closures in send hold the converted people, so the file is not read again.
 */
function planContacts(file: ParsedFile): ImportPlan {
  const { people, issues } = rowsToContacts(file, 'contact');
  return {
    count: people.length,
    issues,
    send: async () =>
      mapResult(
        await sendInPortions(people, (portion) =>
          companyData.call('POST /crm/contacts/import', {
            body: { source: 'csv_import', contacts: portion.map(({ person }) => person) },
          }),
        ),
        ({ imported, skipped, failed }): ImportReport => {
          const left = skipped || failed || 0;
          const reason = skipped
            ? lang(
                `${counted(left, 'contact')} already in your address book`,
                `Anwani ${left} zipo tayari kwenye kitabu chako cha anwani`,
              )
            : lang(`${counted(left, 'contact')} could not be imported`, `Anwani ${left} hazikuweza kuingizwa`);
          // With 4 contacts left out by the server and 2 rows rejected in planning, skipped is 6.
          // The server's line is added only when its count is above 0.
          return {
            imported,
            skipped: left + issues.length,
            reasons: [...problemLines(problemsOf(issues)), ...(left > 0 ? [reason] : [])],
          };
        },
      ),
  };
}

/** They go into the shop that is chosen, or else the member's own, which may not be where these products lie. */
async function sendToShop(items: ImportItem[]) {
  // If the locations cannot be loaded the list is taken as empty, and the items go out without a
  // warehouseId. A single location is treated the same way; only 2 or more lead to a choice.
  const locations = await stockLocations.load();
  const places = locations.ok ? locations.data : [];
  const place = places.length > 1 ? startingLocation(places) : undefined;
  if (!place) return sendItems(items);
  const agreed = await askForSecondStock(items, place, places);
  // Without agreement its result is returned and no items are sent. Otherwise each item is copied
  // with the id of the place.
  return agreed.ok ? sendItems(agreed.data.map((item) => ({ ...item, warehouseId: place.id }))) : agreed;
}

/**
 * The whole parsed value is kept beside its parts because itemsWithTax needs it when sending.
 */
function planItems(file: ParsedFile, taxCode: string): ImportPlan {
  const parsed = rowsToItems(file, placeUnknown);
  const { items, errors, leftOut, unused } = parsed;
  // Rows left out and rows in error are joined into one list, with problem renamed to message so
  // that both have the same shape.
  const issues = [...leftOut, ...errors.map(({ row, problem }) => ({ row, message: problem }))];
  return {
    count: items.length,
    issues,
    unused: unusedText(unused),
    // The tax is put on the items only here. The server's failures are counted on top of the
    // planning issues: 3 failed and 2 issues give 5 skipped.
    send: async () =>
      mapResult(
        await sendToShop(itemsWithTax(parsed, taxCode)),
        ({ failed = 0, errors: refused, ...counts }): ImportReport => ({
          imported: changedBy(counts),
          skipped: failed + issues.length,
          reasons: problemLines([...problemsOf(issues), ...refused.map(serverProblem)]),
        }),
      ),
  };
}

/** What becomes of a file. New items get the given tax. */
export function planImport(kind: ImportKind, file: ParsedFile, taxCode: string): ImportPlan {
  return kind === 'contacts' ? planContacts(file) : planItems(file, taxCode);
}

/**
 * Each key is a file name and each text a header with one sample row, which is just enough to pass
 * the reader's minimum of two rows.
 */
export const CSV_TEMPLATES = {
  'contacts-template.csv':
    'FullName,Phone,Email,Company,JobTitle\nAsha Mwinyi,+255700000000,asha@example.co.tz,Bahari Builders Ltd,Manager\n',
  'inventory-template.csv': 'Name,SKU,Price,Cost,Quantity,Unit\nWidget A,WA-001,15000,10000,100,pcs\n',
};
