import { Building2 } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { Section } from '#shell/page-declaration.ts';

export const PEOPLE_SECTIONS: Section[] = [
  {
    id: 'departments',
    label: () => lang('Departments', 'Idara'),
    icon: Building2,
    view: () => import('./departments/departments.tsx'),
  },
];
