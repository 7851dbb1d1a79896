/*
 * Gathers the content of the company profile from tenant settings, staff, stock and the ledger,
 * and shapes it into rows of ready text. profileSections pairs each source with a function that
 * makes its rows, so a panel loads or fails with its own source. Staff and stock are resources of
 * this module; the ledger figures come from the statements chosen elsewhere. A value that is not
 * known becomes an empty string, which the exports rely on to tell blanks from figures.
 */
import { activeLocations } from '#contract/company/location.ts';
import { LEGAL_DEFAULTS } from '#contract/hr-payroll/pay-rules.ts';
import { getAccountCode, isFixedAssetAccount } from '#contract/ledger/account-bands.ts';
import type { TrialBalance, TrialBalanceRow } from '#contract/ledger/statements.ts';
import { sumBy } from '#contract/money.ts';
import type { TenantSettings } from '#contract/tenants/settings.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber, formatRate } from '#core/money.ts';
import { mapResult, succeed } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { hasAppAccess } from '#core/session/landing/access.ts';
import { warehouses } from '#core/session/locations.ts';
import { companyName } from '#core/session/session-store.ts';
import { settingText, tenantSettings } from '#core/tenant-settings.ts';
import { shownAccountName } from '#features/financial-data/account-name.ts';
import { getAccountSubType } from '#features/financial-data/account-sub-types.ts';
import { fmtNum } from '#features/financial-data/figure-formats.ts';
import { fetchEmployees, fetchStock, hasModule } from '#features/financial-data/module-lists.ts';
import { pageScope } from '#features/financial-data/statement-requests.ts';
import { fetchStockItems } from '#features/financial-data/stock-items.ts';
import { WORDS } from '#ui/common-words.ts';
import { partOf, type Loadable } from '#ui/feedback/loaded.tsx';
import { fiscalYear, statements } from '../statements/chosen-statements.ts';

const PAYE_CODE = 2110;
/**
 * Fixed asset accounts from this code upward are treated as depreciation and show no cost.
 */
const FIRST_DEPRECIATION_CODE = 1600;

/** One panel of the profile. The screen and every export are drawn from these rows. */
export interface ProfileSection {
  title: string;
  /** Without headers each row is a label and its value. */
  headers?: string[];
  /**
   * The first cell names the row; exportSectionAsText looks for data only in the cells after it.
   */
  rows: Loadable<string[][]>;
}

/**
 * Without the module the load succeeds with null instead of failing, so the panel still lists its
 * labels, with the staff figures blank.
 */
const employees = createResource(async () => (hasModule('hr_payroll') ? fetchEmployees() : succeed(null)));
const stock = createResource(async () => {
  if (!hasAppAccess('inventory')) return succeed(null);
  // The four requests run side by side, since none needs the result of another. If items, alerts
  // or places fail, that failure becomes the outcome for the whole panel, and no partial counts
  // are shown.
  const [held, items, alerts, places] = await Promise.all([
    fetchStock(),
    fetchStockItems(),
    companyData.rows('GET /inventory/low-stock-alerts', 'alerts', pageScope()),
    warehouses.load(),
  ]);
  if (!items.ok) return items;
  if (!alerts.ok) return alerts;
  if (!places.ok) return places;
  // The low-stock count goes by item, not by alert: two alerts for one item in different places
  // and one for another item give 2. The name stands in where an alert has no itemId.
  return mapResult(held, (balances) => ({
    ...balances,
    itemCount: items.data.length,
    lowCount: new Set(alerts.data.map((alert) => alert.itemId || alert.itemName)).size,
    placeCount: activeLocations(places.data).length,
  }));
});

/**
 * Only null and undefined become blank. Zero is formatted like any other number, so "none" stays
 * distinct from "not known".
 */
const shown = (value: number | null | undefined, format: (value: number) => string = formatMoney) =>
  value == null ? '' : format(value);

function detailRows(settings: TenantSettings): string[][] {
  const text = (...keys: string[]) => settingText(settings, ...keys);
  // The two names fall back to the company name of the session when the settings have none. The
  // address joins street and city but skips a blank one, so no stray comma is left.
  return [
    [lang('Legal Name', 'Jina Rasmi'), text('legalName', 'companyName') || companyName()],
    [lang('Trading As', 'Jina la Biashara'), text('companyName') || companyName()],
    [lang('TIN Number', 'Namba ya TIN'), text('tin')],
    [lang('VAT Registration (VRN)', 'Usajili wa VAT (VRN)'), text('vrn')],
    [lang('BRELA Registration', 'Usajili wa BRELA'), text('brn')],
    [lang('NSSF Employer Code', 'Namba ya Mwajiri NSSF'), text('nssfEmployerCode')],
    [lang('Business Type', 'Aina ya Biashara'), text('businessType', 'industry')],
    [lang('Financial Year', 'Mwaka wa Fedha'), fiscalYear().detailedLabel],
    [lang('Registered Address', 'Anwani Iliyosajiliwa'), [text('address'), text('city')].filter(Boolean).join(', ')],
    [lang('Directors', 'Wakurugenzi'), text('directors')],
  ];
}

function employeeRows(staff: { salary?: number }[] | null): string[][] {
  const { nssfEmployerRate, sdlRate } = LEGAL_DEFAULTS;
  const nssf = formatRate(nssfEmployerRate);
  // Stays null when there is no staff list, and the figures derived from it then stay blank. NSSF
  // and SDL below are worked out from this sum and the default legal rates, not read from the
  // ledger.
  const payroll = staff && sumBy(staff, (employee) => employee.salary);
  const { trialBalance, eve } = statements.value;
  const deducted = (balance: TrialBalance) =>
    balance.rows.find((row) => getAccountCode(row) === PAYE_CODE)?.totalCredit ?? 0;
  // The difference between two balances: credits of 900 on the PAYE account in the trial balance
  // and 250 in eve give 650. A missing account counts as 0, but a missing balance leaves the cell
  // blank, as the panel itself waits only for the staff list.
  const paye = trialBalance.data && eve.data && deducted(trialBalance.data) - deducted(eve.data);
  // The average needs at least one employee, which avoids a division by zero: salaries of 600 and
  // 400 give 500, an empty list gives a blank.
  return [
    [lang('Total Employees', 'Idadi ya Wafanyakazi'), shown(staff?.length, formatNumber)],
    [lang('Monthly Gross Payroll', 'Mishahara Ghafi kwa Mwezi'), shown(payroll)],
    [lang(`NSSF (Employer ${nssf})`, `NSSF (Mwajiri ${nssf})`), shown(payroll && payroll * nssfEmployerRate)],
    [`SDL (${formatRate(sdlRate)})`, shown(payroll && payroll * sdlRate)],
    [lang('Total PAYE Deducted', 'Jumla ya PAYE Iliyokatwa'), shown(paye)],
    [lang('Average Salary', 'Wastani wa Mshahara'), shown(payroll && staff.length > 0 ? payroll / staff.length : null)],
  ];
}

function inventoryRows(held: NonNullable<typeof stock.data> | null): string[][] {
  // Comes from the statements and not from the stock resource, so it can be shown even when held
  // is null and the other cells are blank.
  const turnover = statements.value.trend.data?.metrics.inventoryTurnover;
  return [
    [lang('Total SKUs', 'Aina za Bidhaa'), shown(held?.itemCount, formatNumber)],
    [lang('Total Inventory Value', 'Thamani ya Stoki Yote'), shown(held?.value)],
    [lang('Warehouse Locations', 'Maghala'), shown(held?.placeCount, formatNumber)],
    [lang('Low-Stock Alerts', 'Tahadhari za Upungufu'), shown(held?.lowCount, formatNumber)],
    [lang('Avg. Inventory Turnover', 'Wastani wa Mzunguko wa Stoki'), shown(turnover, (times) => `${times}×`)],
    [lang('Valuation Method', 'Njia ya Uthamini'), held ? lang('Weighted average', 'Wastani wa uzani') : ''],
  ];
}

/** The ledger keeps assets by account, without dates, and their depreciation as a line of its own. */
function assetRow(row: TrialBalanceRow): string[] {
  // An account with code 1500 and a balance of 8000 shows 8000 as cost and as book value. One with
  // code 1600 and a balance of -2000 shows a blank cost and -2000 in the last column, so the book
  // values of the two add up to 6000.
  const cost = getAccountCode(row) < FIRST_DEPRECIATION_CODE ? fmtNum(row.signedBalance) : '';
  // Five cells in the order of the asset headers. The third, the date of acquisition, stays empty
  // but must remain, or the amounts would move into the wrong columns.
  return [shownAccountName(row.accountName), getAccountSubType(row.accountCode), '', cost, fmtNum(row.signedBalance)];
}

/**
 * Called anew by the page and by the exports, so titles follow the current language and the
 * register the statements now chosen. Accounts with a zero balance are left out of the register.
 * The satisfies clause checks the shape but keeps the exact type, which lets the page use the
 * asset headers without testing whether they exist.
 */
export function profileSections() {
  return {
    details: { title: lang('Company Details', 'Taarifa za Kampuni'), rows: partOf(tenantSettings, detailRows) },
    employees: {
      title: lang('Employee Summary (from HR & Payroll)', 'Muhtasari wa Wafanyakazi (kutoka Wafanyakazi na Mishahara)'),
      rows: partOf(employees, employeeRows),
    },
    inventory: {
      title: lang('Inventory Summary (from Inventory Module)', 'Muhtasari wa Stoki (kutoka programu ya Stoki)'),
      rows: partOf(stock, inventoryRows),
    },
    assets: {
      title: lang('Fixed Asset Register', 'Daftari la Mali za Kudumu'),
      headers: [
        lang('Asset', 'Mali'),
        WORDS.category(),
        lang('Acquisition', 'Ilipopatikana'),
        lang('Cost (TSh)', 'Gharama (TSh)'),
        lang('Net Book Value', 'Thamani ya Vitabuni'),
      ],
      rows: partOf(statements.value.trialBalance, ({ rows }) =>
        rows.filter((row) => isFixedAssetAccount(row) && row.signedBalance !== 0).map(assetRow),
      ),
    },
  } satisfies Record<string, ProfileSection>;
}
