import { startModulePage } from '#shell/start-module-page.tsx';
import { PEOPLE_SECTIONS } from './people-sections.ts';

startModulePage({
  module: 'hr-payroll',
  sections: PEOPLE_SECTIONS,
});
