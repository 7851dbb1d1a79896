/*
 * Serves the department and job title catalogues under the same rules: sorted by name, with no two
 * entries of one name. The routes are built once and then split between two areas, so that listing
 * and creating follow the staffing access rules while the remaining routes stay with HR.
 */
import { departmentInput, jobTitleInput, type Department, type JobTitle } from '#contract/hr-payroll/department.ts';
import { isSameName } from '#contract/name-key.ts';
import type { Words } from '#contract/wording.ts';
import { defineArea } from '#server/platform/area.ts';
import { refuse } from '#server/platform/refuse.ts';
import type { Route } from '#server/platform/route.ts';
import { serveCollection } from '#server/platform/serve-collection.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { HR_AREA, STAFFING_AREA } from '../hr-access.ts';
import { staffing } from './staffing.ts';

const departments = defineCollection<Department, 'departmentId'>({
  name: 'hr-departments',
  module: 'hr_payroll',
  noun: 'department',
  idField: 'departmentId',
});

const jobTitles = defineCollection<JobTitle, 'jobTitleId'>({
  name: 'hr-job-titles',
  module: 'hr_payroll',
  noun: 'job title',
  idField: 'jobTitleId',
});

interface Named {
  name: string;
}

const byName = (first: Named, second: Named) => first.name.localeCompare(second.name);

/**
 * Runs after the save, when the list already holds the saved record. One match is therefore the
 * record itself, and only a second one means the name is taken.
 */
function requireSoleName(all: Named[], { name }: Named, words: Words): void {
  if (all.filter((other) => isSameName(other.name, name)).length > 1) refuse(409, 'name_taken', words);
}

const catalogueRoutes = [
  serveCollection(departments, {
    path: '/hr-payroll/departments',
    listKey: 'departments',
    body: departmentInput,
    omit: ['read'],
    sort: byName,
    afterSave: (context, saved) =>
      requireSoleName(departments.list(context), saved, ['Department already exists', 'Idara hii tayari ipo']),
  }),
  serveCollection(jobTitles, {
    path: '/hr-payroll/job-titles',
    listKey: 'jobTitles',
    body: jobTitleInput,
    omit: ['read'],
    sort: byName,
    afterSave: (context, saved) =>
      requireSoleName(jobTitles.list(context), saved, ['Job title already exists', 'Cheo hiki tayari kipo']),
  }),
].flat();

/**
 * A route's address begins with its method. Since `read` is omitted above, GET can only be the
 * list; a read route added later would land in the staffing area too.
 */
const listsOrCreates = ({ address }: Route) => /^(GET|POST) /.test(address);

/**
 * Only the POST routes take on the `admits` rule of `staffing`; the lists keep the area's own
 * access.
 */
export const catalogueListArea = defineArea({
  ...STAFFING_AREA,
  routes: catalogueRoutes
    .filter(listsOrCreates)
    .map((route) => (route.address.startsWith('POST') ? { ...route, ...staffing } : route)),
});
/**
 * The exact complement of the filter above, so each route is served by one area and none is lost.
 */
export const catalogueArea = defineArea({
  ...HR_AREA,
  routes: catalogueRoutes.filter((route) => !listsOrCreates(route)),
});
