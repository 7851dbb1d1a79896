/** What every area of HR shares. */
export const HR_AREA = { modules: ['hr_payroll'] } as const;

/** Fleets and plants add their drivers as employees, so they may also list and create the basic records. */
export const STAFFING_AREA = { ...HR_AREA, modules: [...HR_AREA.modules, 'tarvolt360', 'manufacturing'] } as const;
