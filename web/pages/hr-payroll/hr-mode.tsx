/*
 * Decides whether the HR page lists its people sections or its recruiting sections. The section on
 * screen is the source: ModeSwitch derives the mode from it, then records it in a signal and in
 * storage. hrSections reads that mode, and falls back on the stored one until ModeSwitch has first
 * run.
 */
import { computed, signal } from '@preact/signals';
import { Briefcase, Users } from 'lucide-preact';
import { useLayoutEffect } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { tenantId } from '#core/session/session-store.ts';
import { readStored, writeStored } from '#core/storage.ts';
import type { Section } from '#shell/page-declaration.ts';
import { chooseSection, shownSectionId } from '#shell/sections/section-navigation.ts';
import { Row } from '#ui/layout.tsx';
import { Segmented } from '#ui/tabs.tsx';
import { PEOPLE_SECTIONS } from './people-sections.ts';
import { RECRUITING_SECTIONS } from './recruiting/recruiting-sections.ts';

type HrMode = 'people' | 'jobs';

/**
 * The tenant is part of the key, so each tenant's last mode is remembered separately.
 */
const modeKey = () => `hr-mode:${tenantId()}`;
const peopleLabel = () => lang('People & Payroll', 'Watu na Mishahara');

const shownMode = signal<HrMode | undefined>(undefined);
/**
 * Anything stored other than "jobs", including nothing, counts as people.
 */
const mode = computed((): HrMode => shownMode.value ?? (readStored(modeKey()) === 'jobs' ? 'jobs' : 'people'));

/**
 * Only navigates; the mode changes afterwards, when ModeSwitch sees the new section.
 */
const setHrMode = (next: HrMode) => chooseSection(next === 'jobs' ? 'rec-home' : 'dashboard');

const BACK_TO_PEOPLE: Section = {
  id: 'back-people',
  group: () => 'HR',
  label: peopleLabel,
  icon: Users,
  onSelect: () => setHrMode('people'),
};

/**
 * Copies each section, so the shared lists keep their own unflagged entries.
 */
const unlisted = (sections: Section[]) => sections.map((section) => ({ ...section, unlisted: true }));

/** The other mode's sections have no rows, but links and the search still reach them. */
export function hrSections(): Section[] {
  return mode.value === 'jobs'
    ? [...RECRUITING_SECTIONS, BACK_TO_PEOPLE, ...unlisted(PEOPLE_SECTIONS)]
    : [...PEOPLE_SECTIONS, ...unlisted(RECRUITING_SECTIONS)];
}

/** The mode follows the section on screen, by whatever route that was opened. */
export function ModeSwitch() {
  // Recruiting section ids must begin with "rec-": "rec-home" gives jobs and "dashboard" gives
  // people.
  const wanted: HrMode = shownSectionId.value.startsWith('rec-') ? 'jobs' : 'people';
  useLayoutEffect(() => {
    shownMode.value = wanted;
    writeStored(modeKey(), wanted);
  }, [wanted]);

  return (
    <Row>
      <Segmented
        label={lang('HR mode', 'Upande wa HR')}
        options={[
          { value: 'people', label: peopleLabel(), icon: Users },
          { value: 'jobs', label: lang('Jobs', 'Kazi'), icon: Briefcase },
        ]}
        value={wanted}
        onChange={(next) => void setHrMode(next)}
      />
    </Row>
  );
}
