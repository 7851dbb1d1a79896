/*
 * Declares the two modes of the HR page, people and jobs, as data: their labels, icons, sections
 * and the storage key for the choice.
 */
import { Briefcase, Users } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { tenantId } from '#core/session/session-store.ts';
import type { PageModes, Section } from '#shell/page-declaration.ts';
import { chooseMode } from '#shell/sections/section-navigation.ts';
import { PEOPLE_SECTIONS } from './people-sections.ts';
import { RECRUITING_SECTIONS } from './recruiting/recruiting-sections.ts';

const peopleLabel = () => lang('People & Payroll', 'Watu na Mishahara');

/**
 * Listed only among the jobs sections, as a row that switches modes through its onSelect.
 */
const BACK_TO_PEOPLE: Section = {
  id: 'back-people',
  group: () => 'HR',
  label: peopleLabel,
  icon: Users,
  onSelect: () => chooseMode('people'),
};

export const HR_MODES: PageModes = {
  label: () => lang('HR mode', 'Upande wa HR'),
  // A function, so the tenant is read when the key is needed, not at import.
  storageKey: () => `hr-mode:${tenantId()}`,
  list: [
    { id: 'people', label: peopleLabel, icon: Users, sections: PEOPLE_SECTIONS },
    {
      id: 'jobs',
      label: () => lang('Jobs', 'Kazi'),
      icon: Briefcase,
      sections: [...RECRUITING_SECTIONS, BACK_TO_PEOPLE],
    },
  ],
};
