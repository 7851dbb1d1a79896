/*
 * Creates the demo company's eleven employees, then the departments and job titles they use, and
 * last a portal login for the managing director. Employees come first because a department needs
 * the id of its head, which is known only once that person has been posted. A map from department
 * to head's id, filled during the first loop, serves both as the source of managers and as the
 * source of department heads.
 */
import { addMonths, startOfMonth, today } from '#contract/calendar-day.ts';
import type { Employee } from '#contract/hr-payroll/employee.ts';
import { members } from '#server/platform/company/members.ts';
import { backdate, defineDemo } from '#server/platform/demo.ts';

/**
 * The names must equal the department texts in the staff list below, as heads are looked up by
 * them.
 */
const DEPARTMENTS = [
  ['Management', 'MGT', 'Direction, people and compliance'],
  ['Sales', 'SAL', 'Counter, trade and project sales'],
  ['Finance', 'FIN', 'Books, tax and collections'],
  ['Warehouse', 'WHS', 'Receiving, stock and dispatch'],
  ['Fleet', 'FLT', 'Deliveries in Dar es Salaam and upcountry'],
];

/** Each department's head comes first, and reports to the first of all. */
const STAFF: [name: string, gender: string, department: string, title: string, salary: number, monthsServed: number][] =
  [
    ['Neema Mushi', 'female', 'Management', 'Managing Director', 2_400_000, 96],
    ['Zawadi Kileo', 'female', 'Management', 'HR Officer', 850_000, 30],
    ['Baraka Mwakyusa', 'male', 'Sales', 'Sales Manager', 1_200_000, 61],
    ['Asha Mrisho', 'female', 'Sales', 'Sales Assistant', 600_000, 26],
    ['Emmanuel Laizer', 'male', 'Sales', 'Sales Assistant', 550_000, 14],
    ['Halima Said', 'female', 'Sales', 'Cashier', 420_000, 9],
    ['Rehema Massawe', 'female', 'Finance', 'Accountant', 1_000_000, 48],
    ['Godfrey Mollel', 'male', 'Warehouse', 'Storekeeper', 650_000, 54],
    ['Said Mfaume', 'male', 'Warehouse', 'Loader', 300_000, 20],
    ['Juma Kondo', 'male', 'Fleet', 'Driver', 480_000, 38],
    ['Peter Shayo', 'male', 'Fleet', 'Driver', 450_000, 7],
  ];

/**
 * Salaries from 600,000 up are paid to a bank, with the bank alternating by place in the list, and
 * lower ones by mobile money to the person's own phone. The salesperson on exactly 600,000 stands
 * at index 3, so gets the bank for odd places.
 */
function paymentDetails(index: number, salary: number, phone: string) {
  return salary >= 600_000
    ? { bankName: index % 2 ? 'NMB Bank' : 'CRDB Bank', bankAccountNumber: `01520${48_213_300 + index * 7919}` }
    : { mobileMoneyProvider: 'M-Pesa', mobileMoneyNumber: phone };
}

export const staffDemo = defineDemo({
  name: 'hr-staff',
  async fill({ api, context }) {
    const heads = new Map<string, string>();
    // The order of the list matters: a head must be posted before the people who report to them.
    for (const [index, [fullName, gender, department, jobTitle, baseSalary, monthsServed]] of STAFF.entries()) {
      const hiredAt = startOfMonth(addMonths(today(), -monthsServed));
      // The remainder keeps the first part to one digit for index 10, and the last group runs from
      // 420 to 790, so each number has the same length.
      const phone = `0754 31${index % 10} ${420 + index * 37}`;
      const { employeeId } = await api.post<Employee>('/api/hr-payroll/employees', {
        fullName,
        gender,
        department,
        jobTitle,
        baseSalary,
        phone,
        ...paymentDetails(index, baseSalary, phone),
        email:
          members.findBy(context, { fullName })?.email ?? `${fullName.toLowerCase().replace(' ', '.')}@staff.demo.test`,
        managerId: heads.get(department) ?? heads.get('Management'),
        hiredAt,
        employmentType: 'permanent',
        taxId: `1${41 + index}-${220 + index * 13}-${507 + index * 29}`,
        nssfMemberNumber: String(61_204_118 + index * 3571),
        wcfMemberNumber: `WCF/${40_118 + index * 37}`,
        nhifMemberNumber: baseSalary >= 1_000_000 ? String(101_504_220 + index * 911) : undefined,
        nationalId: `19${78 + index}0${(index % 9) + 1}14-11${101 + index}-0000${index % 9}-2${index % 9}`,
        nhifMember: baseSalary >= 1_000_000,
        heslbBeneficiary: jobTitle === 'HR Officer',
      });
      // Moves the record's own date back to the hiring day, as it would otherwise look as if
      // everyone had joined today.
      backdate(context, employeeId, `${hiredAt}T06:00:00.000Z`);
      // Set only after posting, so a head never becomes their own manager. The first of Management
      // finds an empty map and has no manager, other heads fall back to that person, and the rest
      // get the head of their department.
      if (!heads.has(department)) heads.set(department, employeeId);
    }

    for (const [index, [name = '', code, description]] of DEPARTMENTS.entries()) {
      await api.post('/api/hr-payroll/departments', {
        name,
        code,
        description,
        costCenter: `${index + 1}00`,
        headEmployeeId: heads.get(name),
      });
    }
    // The set drops repeats, since two people share Sales Assistant and two share Driver: eleven
    // people give nine titles.
    for (const name of new Set(STAFF.map((person) => person[3])))
      await api.post('/api/hr-payroll/job-titles', { name });
    await api.post(`/api/hr-payroll/employees/${heads.get('Management')}/portal-login`);
  },
});
