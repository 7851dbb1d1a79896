import type { ModuleKey } from '#contract/company/module-keys.ts';
import type { StockBalance } from '#contract/inventory/stock.ts';
import { sumBy } from '#contract/money.ts';
import { builtPages } from '#core/deployment.ts';
import { rateFor } from '#core/exchange-rates.ts';
// The lists of other modules that the overview pages take figures from.
import { type ListReply, rowsOf } from '#core/list-reply.ts';
import { api, mapResult, type Query, type Result } from '#core/request.ts';
import { hasAppAccess } from '#core/session/access.ts';
import { modulePath } from '#core/session/module-paths.ts';
import { loadRatesFor, restate } from './restate.ts';
import { baseQuery } from './statement-requests.ts';

/** Whether this build has the module and the member may open it. If not, its lists are not asked for. */
export function hasModule(key: ModuleKey): boolean {
  return builtPages.includes(modulePath(key)) && hasAppAccess(key);
}

/** The rows of a reply that holds them under `name`, under `items` or `data`, or bare. */
export async function fetchList<Row>(path: string, name: string, query?: Query): Promise<Result<Row[]>> {
  const result = await api.get<ListReply<Row>>(path, { query: { ...baseQuery(), ...query } });
  return mapResult(result, (reply) => rowsOf(reply, name, 'items', 'data'));
}

type EmployeeReply = Partial<Record<'baseSalary' | 'salary' | 'basicSalary' | 'monthlySalary', number>> &
  Partial<Record<'hiredAt' | 'hireDate' | 'joinDate' | 'startDate' | 'createdAt' | 'created_at', string>>;

export async function fetchEmployees() {
  return mapResult(await fetchList<EmployeeReply>('/hr-payroll/employees', 'employees'), (employees) =>
    employees.map((employee) => ({
      salary: employee.baseSalary ?? employee.salary ?? employee.basicSalary ?? employee.monthlySalary,
      hiredAt:
        employee.hiredAt ||
        employee.hireDate ||
        employee.joinDate ||
        employee.startDate ||
        employee.createdAt ||
        employee.created_at,
    })),
  );
}

export async function fetchStock() {
  const result = await fetchList<StockBalance>('/inventory/stock-balances', 'balances');
  if (result.ok) await loadRatesFor(result.data);
  return mapResult(result, (balances) => ({
    balances,
    value: sumBy(balances, (balance) => restate(balance, balance.inventoryValue)),
    hasUnconverted: balances.some((balance) => rateFor(balance.currencyCode) === 0),
  }));
}
