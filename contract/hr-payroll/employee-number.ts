/** EMP-2026-00005 after EMP-2026-00004. Numbers of the older shape, such as EMP-0007, count towards this year. */
export function nextEmployeeNumber(employees: readonly { employeeNumber?: string }[], year: string): string {
  const counted = new RegExp(`^EMP-(?:${year}-(\\d+)|(\\d{1,4}))$`);
  const highest = employees.reduce((largest, { employeeNumber = '' }) => {
    const match = counted.exec(employeeNumber);
    return Math.max(largest, Number(match?.[1] ?? match?.[2] ?? 0));
  }, 0);
  return `EMP-${year}-${String(highest + 1).padStart(5, '0')}`;
}
