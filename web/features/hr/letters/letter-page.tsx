/*
 * Renders a salary or employment confirmation letter as a printable HTML page. `renderLetterHtml`
 * loads the employer's letterhead data, settles on a company name, then lays out the heading,
 * date, statement and signature block. `Statement` words the middle part, which depends on the
 * kind of letter and on whether the employee has left. The wording is English whatever language
 * the app is shown in.
 */
import { today } from '#contract/calendar-day.ts';
import type { Employee } from '#contract/hr-payroll/employee.ts';
import { formatMoney } from '#core/money.ts';
import { CompanyBrand, companyRows } from '#documents/layouts/letterhead.tsx';
import { renderPrintPage } from '#documents/layouts/print-page.tsx';
import { firstText } from '#documents/letterhead/letterhead-profile.ts';
import { loadTenantContext } from '#documents/letterhead/tenant-context.ts';
import type { Employer } from '../payslip-model.ts';
import { titleOf } from '../people.ts';
import blockStyles from '#documents/layouts/blocks.css?inline';
import designStyles from '#documents/layouts/designs.css?inline';
import letterStyles from './letter-page.css?inline';

/**
 * The kinds of letter are taken from these keys. A kind added here also needs its own branch in
 * `Statement`, which words everything but `employment` as a salary letter.
 */
const TITLES = { salary: 'Salary Confirmation Letter', employment: 'Employment Confirmation Letter' };
/**
 * A date-only text such as 2026-03-01 is parsed as midnight UTC, so formatting in a zone west of
 * it would print 28 February.
 */
const LONG_DATE = new Intl.DateTimeFormat('en-GB', { dateStyle: 'long', timeZone: 'UTC' });

interface Letter {
  kind: keyof typeof TITLES;
  employee: Employee;
  employer: Employer;
  /**
   * Undefined or 0 leaves out the remuneration paragraph. An employment letter does not read it.
   */
  grossPay: number | undefined;
}

function Statement({ letter: { kind, employee, grossPay }, company }: { letter: Letter; company: string }) {
  const person = <strong>{`${employee.fullName} (Employee No. ${employee.employeeNumber || '—'})`}</strong>;
  // Without a title the post reads "staff", as in "staff in the Sales department".
  const post =
    (titleOf(employee) || 'staff') + (employee.department ? ` in the ${employee.department} department` : '');
  // Only `terminated` puts the letter in the past tense; any other status counts as still
  // employed.
  const hasLeft = employee.status === 'terminated';
  if (kind === 'employment') {
    return (
      <p>
        This is to certify that {person}{' '}
        {hasLeft ? 'is a former employee' : `is a current employee (${employee.status || 'current'})`} of {company},
        {hasLeft ? ' who held' : ' holding'} the position of {post}.
      </p>
    );
  }
  return (
    <>
      <p>
        This letter confirms that {person} {hasLeft ? 'was' : 'is'} employed by {company} as {post}.
      </p>
      {Boolean(grossPay) && (
        <p>
          The {hasLeft ? 'last gross monthly remuneration was' : 'current gross monthly remuneration is'}{' '}
          <strong>{formatMoney(grossPay)}</strong>.
        </p>
      )}
    </>
  );
}

export async function renderLetterHtml(letter: Letter): Promise<string> {
  const { employee, employer } = letter;
  const context = await loadTenantContext(employer.tenantId, { authToken: employer.authToken });
  const name = firstText(context.settings.companyName, employer.companyName, context.profile.companyName);
  // With no name found, the letterhead says "My Company" while the sentences say "the company",
  // which reads naturally inside them.
  const profile = { ...context.profile, companyName: name || 'My Company' };
  const company = name || 'the company';
  const title = TITLES[letter.kind];

  const content = (
    <article data-design="modern">
      <header class="doc-header">
        <CompanyBrand profile={profile} withLogo rows={companyRows(profile, { includeTin: true, includeVrn: false })} />
        <div class="doc-title-block">
          <strong>{LONG_DATE.format(new Date(today()))}</strong>
          <div>{employee.fullName}</div>
          <div>{employee.employeeNumber}</div>
        </div>
      </header>
      <div class="letter">
        <h1>{title}</h1>
        <Statement letter={letter} company={company} />
        <p>This letter is issued at the employee’s request for official purposes.</p>
        <p>Yours faithfully,</p>
        <div class="letter-signature">
          <strong>For and on behalf of {company}</strong>
          <div>Human Resources</div>
        </div>
      </div>
    </article>
  );
  return renderPrintPage({
    title,
    accent: profile.brandColor,
    styles: blockStyles + designStyles + letterStyles,
    content,
  });
}
