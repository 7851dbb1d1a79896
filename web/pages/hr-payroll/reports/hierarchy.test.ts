/*
 * Checks the order and depth of the chart rows with staff written as short strings. The helper
 * turns each string into people and draws the result with one dash per level, so "A -B --C" is a
 * chain of three.
 */
import { expect, test } from 'vitest';
import { chartRows } from './hierarchy.ts';

/** `B>A` is B, who reports to A; a lower-case name has left. */
function chart(staff: string): string {
  // An entry without ">" leaves managerId undefined, which stands for somebody with no manager.
  const people = staff.split(' ').map((entry) => {
    const [name = '', managerId] = entry.split('>');
    return {
      employeeId: name,
      fullName: name,
      managerId,
      status: name === name.toUpperCase() ? 'active' : 'terminated',
    };
  });
  return chartRows(people)
    .map(({ employee, level }) => '-'.repeat(level) + employee.fullName)
    .join(' ');
}

test.each([
  ['depth first and by name', 'D>A C>B B>A A', 'A -B --C -D'],
  ['a manager who has left or is unknown', 'x A>x B>Z', 'A B'],
  ['their own manager', 'A>A B>A', 'A -B'],
  ['a loop, with somebody hanging from it', 'A>C B>C C>D D>B', 'B -D --C ---A'],
  ['two loops', 'A>B B>A C>D D>C', 'A -B C -D'],
])('%s', (_case, staff, drawn) => {
  expect(chart(staff)).toBe(drawn);
});
