/*
 * Turns a flat staff list into indented chart rows. It sorts the current staff, looks up each
 * manager, cuts every reporting loop at one person, and then walks down from those without a
 * manager.
 */
import type { Employee } from '#contract/hr-payroll/employee.ts';

type Person = Pick<Employee, 'employeeId' | 'fullName' | 'status' | 'managerId'>;

interface ChartRow<Row> {
  employee: Row;
  level: number;
  reports: number;
}

/** The current staff, depth first and by name. Managers who report to each other hang from the first of them. */
export function chartRows<Row extends Person>(staff: readonly Row[]): ChartRow<Row>[] {
  const current = staff
    .filter(({ status }) => status !== 'terminated' && status !== 'inactive')
    .toSorted((first, second) => (first.fullName ?? '').localeCompare(second.fullName ?? ''));
  const byId = new Map(current.map((employee) => [employee.employeeId, employee]));
  // A manager who has left or is unknown becomes undefined, which puts the employee at the top
  // level.
  const managerOf = new Map(current.map((employee) => [employee, byId.get(employee.managerId ?? '')]));

  // Climbs from each person, stopping at a repeat. Whoever meets themselves loses their manager
  // and becomes a root. With A>C B>C C>D D>B, A only hangs from the loop and stays, B is cut, and
  // C and D then end at B. Without this cut, rowsUnder would not reach them.
  for (const employee of current) {
    const above = new Set<Row>();
    for (let next = managerOf.get(employee); next && !above.has(next); next = managerOf.get(next)) above.add(next);
    if (above.has(employee)) managerOf.delete(employee);
  }

  const reportsOf = Map.groupBy(current, (employee) => managerOf.get(employee));
  const rowsUnder = (manager: Row | undefined, level: number): ChartRow<Row>[] =>
    (reportsOf.get(manager) ?? []).flatMap((employee) => [
      { employee, level, reports: reportsOf.get(employee)?.length ?? 0 },
      ...rowsUnder(employee, level + 1),
    ]);
  return rowsUnder(undefined, 0);
}
