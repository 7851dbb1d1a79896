import type { HomeFigures } from '#shell/page-declaration.ts';
import { keyFigures } from './key-figures.ts';

export function figures(): HomeFigures {
  const { active, payroll, leave, runs } = keyFigures();
  return { headline: payroll, pill: { ...active, tone: 'info' }, ticker: [leave, runs] };
}
