/*
 * Serves the routes for projects themselves: listing, creating, editing and deleting them, their
 * activity and task outline, and the templates made from them. Handlers for one project call
 * openProject first and pass on the record it returns. What goes out is then cut to the member's
 * rights: asShown blanks the money fields, figuresOf leaves out the cost figures, and the activity
 * route drops kinds of event. Input goes through checkProject before it is stored.
 */
import * as v from 'valibot';
import type { ProjectPermission } from '#contract/teamwork/project-roles.ts';
import {
  type Project,
  type ProjectEvent,
  type ProjectInput,
  projectInput,
  templateInput,
} from '#contract/teamwork/project.ts';
import { inOutline, plannedDays, projectProgress } from '#contract/teamwork/task-plan.ts';
import { customers } from '#server/accounting/parties/party-books.ts';
import { defineArea } from '#server/platform/area.ts';
import { recordAudit } from '#server/platform/audit.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { isShown } from '../task-access.ts';
import { tasks } from '../tasks.ts';
import { moveRetention } from './claim-invoices.ts';
import { flagsOf, openProject, projectRights, requireRight } from './project-access.ts';
import { findCosts } from './project-costs.ts';
import {
  boqItems,
  budgetLines,
  claims,
  diaryEntries,
  projects,
  projectSettings,
  snags,
  variations,
} from './project-records.ts';
import { eventsOf, handoverCheck, moneyFigures, stagesOf, workFigures } from './project-standing.ts';
import { applyTemplate, saveTemplate, templates } from './templates.ts';

/**
 * A kind that is not listed here needs no more than view_projects.
 */
const EVENT_RIGHTS: Partial<Record<ProjectEvent['kind'], ProjectPermission>> = {
  claim: 'view_claims',
  diary: 'view_diary',
};

function seesMoney(context: MemberContext, { projectId }: Project): boolean {
  return projectRights(context)(projectId).some((right) => right === 'view_cost' || right === 'set_budget');
}

/**
 * Blanks the two fields on a copy, so the caller's own record keeps its values for later use.
 */
function asShown(context: MemberContext, project: Project): Project {
  return seesMoney(context, project) ? project : { ...project, contractValue: undefined, costBudget: undefined };
}

function figuresOf(context: MemberContext, project: Project) {
  const seesCost = projectRights(context)(project.projectId).includes('view_cost');
  // Without view_cost the second spread is of false, which adds nothing, and the ledger is not
  // searched at all.
  return { ...workFigures(context, project), ...(seesCost && moneyFigures(context, project)) };
}

function visibleProjects(context: MemberContext): Project[] {
  // The custom roles are read once here, then applied to project after project.
  const rightsOn = projectRights(context);
  return projects
    .list(context)
    .filter(({ projectId }) => rightsOn(projectId).includes('view_projects'))
    .map((project) => asShown(context, project));
}

/**
 * Serves both creating and editing; stored is left out for a new project. The right is then asked
 * for without a project, so holding it on any project is enough.
 */
function checkProject(context: MemberContext, input: ProjectInput, stored?: Project): void {
  // Only input that carries money needs set_budget. A member who was shown blanks can thus still
  // save the other fields.
  if (input.contractValue !== undefined || input.costBudget !== undefined) {
    requireRight(context, 'set_budget', stored?.projectId);
  }
  // The customer is looked up when newly chosen or changed, so an edit that leaves it alone does
  // not depend on the customer's record.
  if (input.customerId && input.customerId !== stored?.customerId) customers.get(context, input.customerId);
  // The input is laid over the stored project, so a changed end date is checked against a start
  // date that was saved earlier.
  const { startDate, endDate, retentionPercent = 0, whtPercent = 0 } = { ...stored, ...input };
  if (startDate && endDate && endDate < startDate)
    refuse(400, 'invalid_dates', ['A project cannot end before it starts.', 'Mradi hauwezi kuisha kabla haujaanza.']);
  // Exactly 100 is allowed: 60 with 40 passes, 60 with 41 is refused.
  if (retentionPercent + whtPercent > 100) {
    refuse(400, 'invalid_rates', [
      'Retention and withholding tax cannot come to more than 100%.',
      'Zuio la dhamana na kodi ya zuio haviwezi kuzidi 100% kwa pamoja.',
    ]);
  }
}

function audit(context: MemberContext, action: string, { projectId, name }: Project): void {
  recordAudit(context, { entityType: 'project', entityId: projectId, action, summary: name });
}

/**
 * Expects a project that the caller has already opened with manage_projects, as it checks for use
 * but not for rights.
 */
function deleteProject(context: MemberContext, project: Project): void {
  const { projectId } = project;
  // The limit of 1 avoids loading all the entries, while total still counts them. A certified
  // claim blocks deletion even where there is no cost.
  if (findCosts(context, { projectId }, 1).total > 0 || claims.findBy(context, { projectId, status: 'certified' })) {
    refuse(409, 'project_in_use', [
      'This project has cost or a certified claim. Mark it completed or cancelled instead.',
      'Mradi huu una gharama au dai lililothibitishwa. Uweke kuwa umekamilika au umeghairiwa.',
    ]);
  }
  // The project's own rows go first and the project last. A new collection of project rows needs
  // its own line here, or its rows would be left behind.
  for (const { taskId } of tasks.list(context, { projectId })) tasks.remove(context, taskId);
  for (const { boqItemId } of boqItems.list(context, { projectId })) boqItems.remove(context, boqItemId);
  for (const { id } of budgetLines.list(context, { projectId })) budgetLines.remove(context, id);
  for (const { claimId } of claims.list(context, { projectId })) claims.remove(context, claimId);
  for (const { variationId } of variations.list(context, { projectId })) variations.remove(context, variationId);
  for (const { diaryId } of diaryEntries.list(context, { projectId })) diaryEntries.remove(context, diaryId);
  for (const { snagId } of snags.list(context, { projectId })) snags.remove(context, snagId);
  projects.remove(context, projectId);
  // The name comes from the record in memory, so the audit can still give it after the removal.
  audit(context, 'deleted', project);
}

function freezeBaseline(context: MemberContext, projectId: string, overwrite: boolean) {
  const planned = tasks.list(context, { projectId });
  let frozen = 0;
  for (const task of planned) {
    const days = plannedDays(task);
    // A task without planned days has nothing to freeze. Take 10 tasks, 2 without days and 3
    // others with a baseline: without overwrite 5 are frozen and 5 skipped, with it 8 and 2.
    if (!days || (task.baselineStart && !overwrite)) continue;
    tasks.update(context, task.taskId, { baselineStart: days.start, baselineEnd: days.end });
    frozen += 1;
  }
  return { frozen, skipped: planned.length - frozen };
}

export const projectsArea = defineArea({
  modules: ['teamwork'],
  routes: [
    // Accounting's and Inventory's forms tag their records with a project.
    serve('GET /teamwork/projects', { modules: ['teamwork', 'accounting', 'inventory'] }, (context) => ({
      projects: visibleProjects(context),
      can: flagsOf(context),
    })),

    serve('GET /teamwork/projects/portfolio', (context) => ({
      projects: visibleProjects(context).map((project) => ({ ...project, ...figuresOf(context, project) })),
    })),

    serve('POST /teamwork/projects', { body: projectInput }, (context) => {
      // templateId only steers the creation, so it is split off and not stored on the project.
      const { templateId, ...input } = context.body;
      requireRight(context, 'manage_projects');
      // The company's default is filled in before the check, so it counts towards the 100% as
      // well.
      const retentionPercent = input.retentionPercent ?? projectSettings.read(context).defaultRetentionPercent;
      checkProject(context, { ...input, retentionPercent });
      const project = projects.insert(context, { ...input, retentionPercent });
      // The earlier check named no project and passes for a role that is confined to some. Whether
      // such a role covers the new project can be judged only once there is an id.
      if (!projectRights(context)(project.projectId).includes('manage_projects')) {
        refuse(403, 'permission_denied', [
          'Your role is confined to chosen projects, so it cannot start a new one.',
          'Jukumu lako ni la miradi iliyochaguliwa pekee, kwa hiyo haliwezi kuanzisha mpya.',
        ]);
      }
      // Comes after the second check, so a refused member's template is never applied.
      if (templateId) applyTemplate(context, project, templateId);
      audit(context, 'created', project);
      return reply(201, { project });
    }),

    serve('GET /teamwork/projects/:projectId', (context) => {
      const project = openProject(context, context.params.projectId);
      return {
        project: asShown(context, project),
        stages: stagesOf(context, project),
        figures: figuresOf(context, project),
      };
    }),

    serve('PUT /teamwork/projects/:projectId', { body: projectInput }, (context) => {
      const stored = openProject(context, context.params.projectId, 'manage_projects');
      checkProject(context, context.body, stored);
      const project = projects.update(context, stored.projectId, context.body);
      // Compares with the record as read before the update, so retention is moved only when the
      // end date really changed.
      if (project.endDate !== stored.endDate) moveRetention(context, project);
      return { project: asShown(context, project) };
    }),

    serve('DELETE /teamwork/projects/:projectId', (context) => {
      deleteProject(context, openProject(context, context.params.projectId, 'manage_projects'));
      return { ok: true };
    }),

    serve('GET /teamwork/projects/:projectId/activity', (context) => {
      const project = openProject(context, context.params.projectId);
      // Rights are taken for this one project, since a custom role may hold on some projects and
      // not on others.
      const rights = projectRights(context)(project.projectId);
      return {
        events: eventsOf(context, project).filter(({ kind }) => rights.includes(EVENT_RIGHTS[kind] ?? 'view_projects')),
      };
    }),

    serve('GET /teamwork/projects/:projectId/wbs', (context) => {
      const { projectId } = openProject(context, context.params.projectId);
      // Attachments are taken off before the tasks are sent, as the outline does not need them.
      const planned = tasks.list(context, { projectId }).map(({ attachments: _files, ...task }) => task);
      // Progress is worked out over all the tasks, so members see the same percentage even when
      // isShown leaves them different outlines.
      return { tasks: inOutline(planned.filter(isShown(context))), percentComplete: projectProgress(planned) };
    }),

    serve('POST /teamwork/projects/:projectId/baseline', { body: v.object({ overwrite: v.boolean() }) }, (context) => {
      const { projectId } = openProject(context, context.params.projectId, 'edit_plan');
      return freezeBaseline(context, projectId, context.body.overwrite);
    }),

    serve('GET /teamwork/projects/:projectId/handover-check', (context) =>
      handoverCheck(context, openProject(context, context.params.projectId).projectId),
    ),

    serve('GET /teamwork/templates', (context) => ({
      templates: templates.list(context).map(({ templateId, name }) => ({ templateId, name })),
    })),

    serve('POST /teamwork/templates', { body: templateInput }, (context) => {
      // The source project comes from the body, not the path, so the member's right to manage it
      // is checked before it is handed to saveTemplate.
      const project = openProject(context, context.body.fromProjectId, 'manage_projects');
      return reply(201, { templateId: saveTemplate(context, project, context.body).templateId });
    }),
  ],
});
