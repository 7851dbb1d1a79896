/*
 * Fetches the employee and stock lists of other modules and reduces them to what the overview
 * figures need. `hasModule` tells a caller whether to ask at all; the fetches do not check it
 * themselves. Both use the page's scope and hand back a result, so a failed request stays a
 * failure and does not become an empty list.
 */
import type { ModuleKey } from '#contract/company/module-keys.ts';
import { hasLeft } from '#contract/hr-payroll/earned-salary.ts';
import { sumBy } from '#contract/money.ts';
import { builtPages } from '#core/deployment.ts';
import { rateFor } from '#core/exchange-rates.ts';
// The lists of other modules that the overview pages take figures from.
import { rowsOf } from '#core/requests/list-reply.ts';
import { mapResult } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { hasAppAccess } from '#core/session/landing/access.ts';
import { modulePath } from '#core/session/landing/module-paths.ts';
import { loadRatesFor, restate } from './restate.ts';
import { pageScope } from './statement-requests.ts';

/** Whether this build has the module and the member may open it. If not, its lists are not asked for. */
export function hasModule(key: ModuleKey): boolean {
  // Both must hold: access to a module that was not built leads to no page.
  return builtPages.includes(modulePath(key)) && hasAppAccess(key);
}

/** Older records hold them under other names. */
type EmployeeReply = Partial<Record<'baseSalary' | 'salary' | 'basicSalary' | 'monthlySalary', number>> &
  Partial<Record<'hiredAt' | 'hireDate' | 'joinDate' | 'startDate' | 'createdAt' | 'created_at', string>> & {
    status?: string;
  };

/** Those who work here. */
export async function fetchEmployees() {
  const reply = await companyData.call('GET /hr-payroll/employees', pageScope());
  return mapResult(reply, (listed) => {
    const employees: EmployeeReply[] = rowsOf(listed, 'employees', 'items');
    // A record without a status counts as still employed. Salaries are chained with `??`, so a
    // stated 0 is kept, while dates use `||`, so an empty string moves on to the next name.
    return employees
      .filter(({ status = '' }) => !hasLeft({ status }))
      .map((employee) => ({
        salary: employee.baseSalary ?? employee.salary ?? employee.basicSalary ?? employee.monthlySalary,
        hiredAt:
          employee.hiredAt ||
          employee.hireDate ||
          employee.joinDate ||
          employee.startDate ||
          employee.createdAt ||
          employee.created_at,
      }));
  });
}

export async function fetchStock() {
  const reply = await companyData.call('GET /inventory/stock-balances', pageScope());
  const result = mapResult(reply, (listed) => rowsOf(listed, 'balances', 'items'));
  // `restate` looks rates up synchronously, so they must be loaded before the sum below.
  if (result.ok) await loadRatesFor(result.data);
  // `hasUnconverted` warns that `value` holds at least one balance with neither a rate of its own
  // nor one for today, which was added at face value.
  return mapResult(result, (balances) => ({
    balances,
    value: sumBy(balances, (balance) => restate(balance, balance.inventoryValue)),
    hasUnconverted: balances.some((balance) => !balance.exchangeRate && rateFor(balance.currencyCode) === 0),
  }));
}
