/** What every area of HR shares. */
export const HR_AREA = { modules: ['hr_payroll'] } as const;

/** The fleet adds its drivers as employees, so it may also list and create the basic records. */
export const STAFFING_AREA = { ...HR_AREA, modules: [...HR_AREA.modules, 'manufacturing'] } as const;
