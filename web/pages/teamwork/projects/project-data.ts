/*
 * Holds what the project screens share: the loaded projects, the user's permissions and the choice
 * of open project. The computed values follow the two resources and the stored choice, so a reload
 * or a call to `selectProject` reaches whatever reads them.
 */
import { computed } from '@preact/signals';
import type { ProjectFlags } from '#contract/teamwork/project-roles.ts';
import type { Project } from '#contract/teamwork/project.ts';
import { companyData } from '#core/session/company-data.ts';
import { tenantChoice } from '#core/storage/tenant-storage.ts';

export const projectList = companyData.resource('GET /teamwork/projects', { query: { limit: 500 } });
export const projectSettings = companyData.resource('GET /teamwork/projects/settings');

export const projects = computed(() => projectList.data?.projects ?? []);

/**
 * The flags from the settings win over those that come with the project list, and are taken as a
 * whole, not merged flag by flag.
 */
const flags = computed(() => projectSettings.data?.can ?? projectList.data?.can ?? {});

const GRANTED_UNLESS_DENIED = new Set<keyof ProjectFlags>([
  'viewCost',
  'recordMeasurement',
  'viewClaims',
  'manageProjects',
  'editPlan',
  'tagCost',
  'manageResources',
  'priceWork',
]);

/**
 * An explicit false denies. A flag that is absent is granted only if it is in the set above.
 */
export function may(flag: Exclude<keyof ProjectFlags, 'approvalLimitTzs'>): boolean {
  return flags.value[flag] ?? GRANTED_UNLESS_DENIED.has(flag);
}

export const approvalLimit = computed(() => flags.value.approvalLimitTzs ?? 0);

const chosenId = tenantChoice('vexla-tw-project-');

/**
 * Falls back to the first project when nothing is chosen or the chosen id is no longer in the
 * list. It is undefined only when the list is empty.
 */
export const openProject = computed((): Project | undefined => {
  const projectId = chosenId.read();
  return projects.value.find((project) => project.projectId === projectId) ?? projects.value[0];
});

export const selectProject = (projectId: string) => void chosenId.write(projectId);
