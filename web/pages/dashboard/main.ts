import { lang } from '#core/language.ts';
import { startModulePage } from '#shell/start-module-page.tsx';

startModulePage({
  module: 'dashboard',
  sections: [{ id: 'overview', label: () => lang('Dashboard', 'Dashibodi'), view: () => import('./overview.tsx') }],
});
