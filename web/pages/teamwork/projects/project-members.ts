/*
 * Provides the project actions that other parts of the app can call by name. Most run through
 * `inProject`, which loads the project data and hands the open project to the action. Actions on
 * an existing claim, priced item, diary entry or resource first request the list that holds it,
 * find the record by id and pass it to `withFound`. The dialogs' own modules are imported only
 * when an action needs them.
 */
import type { Claim } from '#contract/teamwork/project-money.ts';
import type { ProjectRole } from '#contract/teamwork/project-roles.ts';
import type { Project } from '#contract/teamwork/project.ts';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { failureText, mapResult, type Result } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { chooseMode } from '#shell/sections/section-navigation.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { openProject, projectList, projectSettings, selectProject } from './project-data.ts';

/**
 * These are functions, so a module is fetched on the first action that uses it and not when this
 * one loads. Later calls get the same module back.
 */
const projectForm = () => import('./record/project-form.tsx');
const projectDialogs = () => import('./record/project-dialogs.tsx');
const planForm = () => import('./plan/plan-task-form.tsx');
const pricedWork = () => import('./money/priced-work.tsx');
const claimDialogs = () => import('./claims/claim-dialogs.tsx');
const variations = () => import('./claims/variations.tsx');
const resources = () => import('./site/resources.tsx');
const diary = () => import('./site/diary.tsx');
const snags = () => import('./site/snags.tsx');

/**
 * The list decides which project is open, and the settings carry the permission flags, so both are
 * loaded before an action runs.
 */
const loadAll = () => Promise.all([projectList.load(), projectSettings.load()]);

/**
 * Wraps an action so that callers leave out the project. Calling the wrapped `editBoqModal('b1')`
 * runs the inner one with the open project and `'b1'`. With no project to act on, the user gets a
 * message and the action does not run.
 */
function inProject<Given extends unknown[]>(act: (project: Project, ...given: Given) => Promise<unknown>) {
  return async (...given: Given) => {
    // Must come before `openProject.value` is read, since an action can be called before any
    // project screen has loaded the list.
    await loadAll();
    if (openProject.value) await act(openProject.value, ...given);
    else toast(lang('Choose a project first.', 'Chagua mradi kwanza.'), 'error');
  };
}

/** Acts on a record that has just been looked for, or tells why it cannot. */
async function withFound<Row>(found: Result<Row | undefined>, missing: string, act: (row: Row) => Promise<unknown>) {
  // There are three outcomes. A found record is acted on, a successful read without the record
  // shows `missing`, and a failed read shows its failure text, worded with `missing`.
  if (found.ok && found.data) await act(found.data);
  else toast(found.ok ? missing : failureText(found, missing), 'error');
}

/**
 * Turns an action on a claim into one that takes the claim's id. The claim is looked up in the
 * open project's claims, so an id from another project ends as "Claim not found".
 */
function onClaim(act: (claim: Claim) => Promise<unknown>) {
  return inProject(async (params, claimId: string) => {
    // The project itself serves as `params`, and its `projectId` fills the route.
    const listed = await forDialog(companyData.call('GET /teamwork/projects/:projectId/claims', { params }));
    if (!listed) return;
    const found = mapResult(listed, ({ claims }) => claims.find((claim) => claim.claimId === claimId));
    await withFound(found, lang('Claim not found', 'Dai halikupatikana'), act);
  });
}

/**
 * `forDialog` wraps both waits, the list request and the import of the form's module. If either
 * comes back with nothing, the action ends without a message.
 */
async function editBoqModal(project: Project, boqItemId: string) {
  const listed = await forDialog(
    companyData.rows('GET /teamwork/projects/:projectId/boq', 'items', { params: project }),
  );
  if (!listed) return;
  await withFound(
    mapResult(listed, (items) => items.find((item) => item.boqItemId === boqItemId)),
    lang('Item not found', 'Kipengele hakikupatikana'),
    async (item) => (await forDialog(pricedWork()))?.openItemForm(project, item),
  );
}

/**
 * Works as `editBoqModal` does, with the site diary as the list to search.
 */
async function editDiaryModal(project: Project, diaryId: string) {
  const listed = await forDialog(
    companyData.rows('GET /teamwork/projects/:projectId/site-diary', 'entries', { params: project }),
  );
  if (!listed) return;
  await withFound(
    mapResult(listed, (entries) => entries.find((entry) => entry.diaryId === diaryId)),
    lang('Entry not found', 'Ingizo halikupatikana'),
    async (entry) => (await forDialog(diary()))?.openDiaryForm(project, entry),
  );
}

/**
 * Resources are requested without a project id, so this needs no open project and is not wrapped
 * in `inProject`.
 */
async function editResourceModal(resourceId: string) {
  const listed = await forDialog(companyData.rows('GET /teamwork/resources', 'resources'));
  if (!listed) return;
  await withFound(
    mapResult(listed, (pool) => pool.find((resource) => resource.resourceId === resourceId)),
    lang('Resource not found', 'Rasilimali haikupatikana'),
    async (resource) => (await forDialog(resources()))?.openResourceForm(resource),
  );
}

/** What can be done to projects from outside the mode's own screens. Most of it acts on the open project. */
export const TWProjects = {
  setMode: chooseMode,
  // An empty string leads to the portfolio too, because `||` is used and not `??`.
  openTab: (tab?: string) => showSection(tab || 'portfolio'),
  loadAll,
  reloadProjects: () => projectList.reload(),
  selectProject,
  openActivity: inProject(async (project) => (await forDialog(import('./record/overview.tsx')))?.openActivity(project)),

  // Skips `inProject`, since the first project has to be creatable while there is none to open.
  newProjectModal: async () => (await projectForm()).openProjectForm(),
  editProjectModal: inProject(async (project) => (await forDialog(projectForm()))?.openProjectForm(project)),
  freezeBaseline: inProject(async (project) => (await projectDialogs()).freezeBaseline(project)),
  handoverCheck: inProject(async (project) => (await forDialog(projectDialogs()))?.handoverCheck(project)),
  saveAsTemplate: inProject(async (project) => (await projectDialogs()).saveAsTemplate(project)),
  newTaskModal: inProject(async (project) => (await forDialog(planForm()))?.openPlanTaskForm(project)),
  editTaskModal: inProject(async (project, taskId: string) =>
    (await forDialog(planForm()))?.editTaskModal(project, taskId),
  ),

  addBoqModal: inProject(async (project) => (await forDialog(pricedWork()))?.openItemForm(project)),
  editBoqModal: inProject(editBoqModal),
  editBudgetModal: inProject(async (project) =>
    (await forDialog(import('./money/budget.tsx')))?.editBudgetModal(project),
  ),
  costTagModal: inProject(async (project, projectId?: string) =>
    (await forDialog(import('./money/cost-tagging.tsx')))?.costTagModal(projectId ?? project.projectId),
  ),

  newClaimModal: inProject(async (project) => (await forDialog(claimDialogs()))?.newClaimModal(project)),
  viewClaim: onClaim(async (claim) => (await forDialog(claimDialogs()))?.viewClaim(claim)),
  certifyClaim: onClaim(async (claim) => (await forDialog(claimDialogs()))?.certifyClaim(claim)),
  rejectClaim: onClaim(async (claim) => (await import('./claims/claim-list.tsx')).rejectClaim(claim)),
  newVariationModal: inProject(async (project) => (await forDialog(variations()))?.newVariationModal(project)),
  // The variation's id and the decision are all it passes on, so no project is loaded first.
  decideVariation: async (variationId: string, decision: 'approve' | 'reject') =>
    (await variations()).decideVariation(variationId, decision),

  // Called without a resource, the form opens for a new one; `editResourceModal` passes the one it
  // found.
  newResourceModal: async () => (await resources()).openResourceForm(),
  editResourceModal,
  newDiaryModal: inProject(async (project) => (await forDialog(diary()))?.openDiaryForm(project)),
  editDiaryModal: inProject(editDiaryModal),
  newSnagModal: inProject(async (project) => (await forDialog(snags()))?.newSnagModal(project)),
  // Callers give a bare id, while the snag module expects an object that holds it.
  closeSnag: async (snagId: string) => (await snags()).closeSnag({ snagId }),
  // The role is optional and is passed on as given, undefined included.
  openRoleEditor: async (role?: ProjectRole) =>
    (await forDialog(import('./roles/role-editor.tsx')))?.openRoleEditor(role),
};
