/*
 * Renders a payslip as a complete printable page on the employer's letterhead. `renderPayslipHtml`
 * loads the tenant's context, settles the company name and logo, and hands model and context to
 * the `Payslip` component, which lays out the employee, the amounts, the net pay and the
 * signature. Everything asynchronous is done before rendering, so the components work from
 * finished values alone.
 */
import type { PrintRow } from '#contract/documents/document-data.ts';
import { sumBy, toAmount } from '#contract/money.ts';
import { RowsCard } from '../layouts/cards.tsx';
import { CompanyBrand, companyRows } from '../layouts/letterhead.tsx';
import { renderPrintPage } from '../layouts/print-page.tsx';
import { SignatureCard } from '../layouts/signatures.tsx';
import { firstText, type TenantContext } from '../letterhead/letterhead-profile.ts';
import { loadTenantContext } from '../letterhead/tenant-context.ts';
import { payslipAmountInWords } from '../text/amount-in-words.ts';
import { formatCurrency, formatDate } from '../text/print-formats.ts';
import type { PayslipItem, PayslipModel } from './payslip-model.ts';
import { trimLogoPadding } from './trim-logo.ts';
import blockStyles from '../layouts/blocks.css?inline';
import designStyles from '../layouts/designs.css?inline';
import payslipStyles from './payslip.css?inline';

/**
 * Drops labels whose value is undefined or empty and keeps the rest in the order written, so an
 * employee with only a name and a TIN gets two rows rather than six.
 */
function filledRows(values: Record<string, string | undefined>): PrintRow[] {
  return Object.entries(values).flatMap(([label, value]) => (value ? [{ label, value }] : []));
}

/**
 * The staff profiles come from tenant settings and may be absent or hold empty entries, hence the
 * array check and the `?.`. An unknown user yields no profile, and so no picture.
 */
function signatureOf(userId: string | undefined, { mfStaffProfiles }: TenantContext['settings']): string {
  if (!userId || !Array.isArray(mfStaffProfiles)) return '';
  const profile = mfStaffProfiles.find((staff) => staff?.userId === userId);
  return firstText(profile?.signatureUrl, profile?.mfSignatureUrl);
}

interface AmountsProps {
  title: string;
  items: PayslipItem[];
  totalLabel: string;
  total: number;
  currency?: string;
}

function Amounts({ title, items, totalLabel, total, currency }: AmountsProps) {
  // Zero amounts are left out unless marked `always`: a basic salary of 0 marked so stays, while
  // an overtime of 0 goes. When nothing remains, a row of dashes keeps the table from standing
  // empty. The total is passed in, not added up from these rows.
  const listed = items.filter((item) => item.always || toAmount(item.amount) !== 0);
  return (
    <table class="ps-table">
      <thead>
        <tr>
          <th colSpan={2}>{title}</th>
        </tr>
      </thead>
      <tbody>
        {listed.map((item) => (
          <tr key={item.label}>
            <td class="ps-lbl">{item.label}</td>
            <td class="ps-amt is-figure">{formatCurrency(item.amount, currency)}</td>
          </tr>
        ))}
        {listed.length === 0 && (
          <tr class="ps-none">
            <td class="ps-lbl">—</td>
            <td class="ps-amt is-figure">—</td>
          </tr>
        )}
      </tbody>
      <tfoot>
        <tr>
          <td>{totalLabel}</td>
          <td class="is-figure">{formatCurrency(total, currency)}</td>
        </tr>
      </tfoot>
    </table>
  );
}

function EmployeeCards({ employee, runNumber, payDate }: PayslipModel) {
  const person = filledRows({
    Name: employee.fullName,
    'Employee No.': employee.employeeNumber,
    Designation: employee.designation,
    Department: employee.department,
    'National ID': employee.nationalId,
    TIN: employee.taxId,
  });
  const payment = filledRows({
    'Payroll Run': runNumber,
    'Pay Date': formatDate(payDate),
    'Payment Method': employee.paymentMethod,
    Bank: employee.bankName,
    'Account No.': employee.bankAccountNumber,
    'NSSF No.': employee.nssfMemberNumber,
    'WCF No.': employee.wcfMemberNumber,
  });
  return (
    <div class="doc-sections">
      <RowsCard kind="section" title="Employee" rows={person} />
      <RowsCard kind="section" title="Payment" rows={payment} />
    </div>
  );
}

function Payslip({ model, context: { profile, settings } }: { model: PayslipModel; context: TenantContext }) {
  const { currency, deductions, voidMark } = model;
  // Only this total is added up here; gross and net are printed as the model gives them. With a
  // gross of 500,000 and deductions of 50,000 and 30,000 it shows 80,000, so the net must arrive
  // as 420,000 for the page to agree with itself.
  const deducted = sumBy(deductions, (item) => item.amount);
  return (
    <article data-design="modern">
      {voidMark && (
        <div class="doc-watermark" aria-hidden="true">
          <span>{voidMark.toUpperCase()}</span>
        </div>
      )}
      <header class="doc-header">
        <CompanyBrand profile={profile} withLogo rows={companyRows(profile, { includeTin: true, includeVrn: false })} />
        <div class="doc-title-block">
          <h1 class="doc-title">Payslip</h1>
          <div class="doc-reference">{model.period}</div>
          {voidMark && <div class="doc-status">{voidMark}</div>}
        </div>
      </header>
      <EmployeeCards {...model} />
      <div class="doc-sections">
        <Amounts
          title="Earnings"
          items={model.earnings}
          totalLabel="Gross Pay"
          total={model.gross}
          currency={currency}
        />
        <Amounts
          title="Deductions"
          items={deductions}
          totalLabel="Total Deductions"
          total={deducted}
          currency={currency}
        />
      </div>
      <section class="ps-net">
        <div>
          <h2 class="doc-card-title">Net Pay</h2>
          <p>{payslipAmountInWords(model.net, currency)}</p>
        </div>
        <strong class="is-figure">{formatCurrency(model.net, currency)}</strong>
      </section>
      <div class="doc-footer-assets">
        <SignatureCard
          label="For the employer"
          name={model.signatoryName || 'Authorised Signatory'}
          hint={model.signatoryRole}
          imageUrl={voidMark ? '' : signatureOf(model.signatoryUserId, settings)}
          sealImageUrl={voidMark ? '' : firstText(settings.sealImageUrl)}
        />
      </div>
      <footer class="doc-footer">This payslip is private and confidential.</footer>
    </article>
  );
}

/**
 * The company name in the settings goes before the one in the model, and the letterhead profile's
 * own comes last. The adjusted profile must replace the one in the context given to `Payslip`, or
 * the header would show the untrimmed logo and the earlier name.
 */
export async function renderPayslipHtml(model: PayslipModel): Promise<string> {
  const context = await loadTenantContext(model.tenantId, { authToken: model.authToken });
  const profile = {
    ...context.profile,
    companyName: firstText(context.settings.companyName, model.companyName, context.profile.companyName),
    logoUrl: await trimLogoPadding(context.profile.logoUrl),
  };
  // Missing parts drop out of the title without leaving double spaces. The payslip's styles come
  // last, so at equal specificity they win over the shared block and design rules.
  return renderPrintPage({
    title: ['Payslip', model.employee.fullName, model.period].filter(Boolean).join(' '),
    accent: profile.brandColor,
    styles: blockStyles + designStyles + payslipStyles,
    content: <Payslip model={model} context={{ ...context, profile }} />,
  });
}
