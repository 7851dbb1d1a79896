/*
 * Adds the softer side of HR to the demo company: timesheets, cases, benefits, goals, a survey and
 * an onboarding journey, with one teamwork task at the end. Records are posted one after another
 * through the API, and the ids of the benefit plan and the survey are carried into the calls that
 * build on them. Dates are counted from today, so the demo does not age.
 */
import { addDays, today } from '#contract/calendar-day.ts';
import { defineDemo } from '#server/platform/demo.ts';
import { employees } from '../people/employees.ts';
import { payAndTimeDemo } from './pay-and-time-demo.ts';

export const staffCareDemo = defineDemo({
  name: 'hr-staff-care',
  needs: [payAndTimeDemo],
  async fill({ api, context, member }) {
    // The answer is typed as a plain record of strings because only the new ids are read from it.
    const add = (path: string, body?: object) => api.post<Record<string, string>>(`/api/hr-payroll/${path}`, body);
    // Made to be spread into a body. A name missing from the staff list yields an undefined
    // employeeId rather than an error here.
    const of = (fullName: string) => ({ employeeId: employees.findBy(context, { fullName })?.employeeId });
    const inDays = (days: number) => addDays(today(), days);

    await add('timesheets', {
      ...of('Baraka Mwakyusa'),
      date: inDays(-3),
      project: 'Site measurement, Kigamboni',
      client: 'Mlimani Builders',
      hours: 6,
    });
    await add('timesheets', {
      ...of('Juma Kondo'),
      date: inDays(-2),
      project: 'Cement delivery, Bagamoyo',
      client: 'Pwani Contractors',
      hours: 8.5,
    });
    // Internal work: it names no client and is marked as not billable, unlike the two entries
    // above.
    await add('timesheets', {
      ...of('Godfrey Mollel'),
      date: inDays(-1),
      project: 'Stock count',
      hours: 5,
      billable: false,
    });

    await add('cases', { ...of('Asha Mrisho'), subject: 'Salary letter for a bank loan', category: 'contract' });
    await add('cases', {
      ...of('Peter Shayo'),
      subject: 'Overtime missing from payslip',
      category: 'payroll',
      priority: 'high',
      description: 'Two Saturday trips to Morogoro.',
    });

    // The plan must exist before anyone is enrolled, since both enrolments below refer to its id.
    const { planId } = await add('benefit-plans', {
      name: 'Family medical cover',
      type: 'medical',
      provider: 'Afya Bora Insurance',
      employerContribution: 45_000,
      employeeContribution: 15_000,
    });
    // Nobody is enrolled in this one, so its id is not kept.
    await add('benefit-plans', { name: 'Staff lunch', type: 'meals', employerContribution: 52_000 });
    await add('benefit-enrolments', { ...of('Rehema Massawe'), planId, effectiveDate: inDays(-200), dependants: 3 });
    await add('benefit-enrolments', { ...of('Baraka Mwakyusa'), planId, effectiveDate: inDays(-120), dependants: 2 });

    // Progress is sent as its own figure and has to be kept in step with the counts by hand: 30 of
    // 40 is 75 here, 2 of 6 is 33 and 1 of 5 is 20 in the goals below.
    await add('goals', {
      ...of('Baraka Mwakyusa'),
      title: 'Open 40 trade accounts',
      category: 'sales',
      metric: 'Accounts',
      target: 40,
      current: 30,
      progress: 75,
      dueDate: inDays(45),
    });
    await add('goals', {
      ...of('Rehema Massawe'),
      title: 'Close the books by the fifth',
      metric: 'Months on time',
      target: 6,
      current: 2,
      progress: 33,
      dueDate: inDays(120),
    });
    await add('goals', {
      ...of('Neema Mushi'),
      title: 'Open the Dodoma branch',
      category: 'project',
      metric: 'Milestones',
      target: 5,
      current: 1,
      progress: 20,
      dueDate: inDays(180),
    });

    const { surveyId } = await add('surveys', { title: 'Would you recommend working here?', type: 'enps' });
    // By the usual eNPS count, 9 and 10 are promoters and 6 or less are detractors: four against
    // one among seven answers, a score of about 43.
    for (const score of [10, 9, 9, 8, 7, 9, 6]) await add(`surveys/${surveyId}/responses`, { score });

    await add('lifecycle-journeys', { ...of('Peter Shayo'), journeyType: 'onboarding' });
    // Tasks live outside the HR path that the helper prepends, so this call spells out its own. It
    // goes to the member the demo is filled for, not to an employee.
    await api.post('/api/teamwork/tasks', {
      title: 'Renew the business licence',
      assignedToUserId: member.userId,
      priority: 'high',
      dueDate: inDays(3),
    });
  },
});
