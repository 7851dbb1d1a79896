/** Departments and job titles are matched by name, whatever the case and the blanks around it. */
export function isSameLabel(first = '', second = ''): boolean {
  return first.trim().toLowerCase() === second.trim().toLowerCase();
}
