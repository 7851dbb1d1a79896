/*
 * Finds out which projects records can be tagged with, and remembers the answer for five minutes.
 * `ask` tries Teamwork and then the farm, and each new answer also updates the sidebar's hint.
 * Callers that can wait use `resolve`, while the synchronous readers see only what is already
 * known. After a change to projects, `invalidate` drops the answer and tells the listeners to ask
 * again.
 */
import { MINUTE_MS } from '#contract/durations.ts';
import { projectName } from '#contract/teamwork/project-name.ts';
import type { Project } from '#contract/teamwork/project.ts';
import { builtPages } from '#core/deployment.ts';
import { lang } from '#core/language.ts';
import { createRememberedAnswer } from '#core/requests/remembered-answer.ts';
import type { Result } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { hasAppAccess } from '#core/session/landing/access.ts';
import { usesProjectsHint } from './sidebar-hint.ts';

export const PROJECTS_CHANGED = 'vexla-projects-changed';

type Listed = Pick<Project, 'projectId' | 'code' | 'name'>;

export interface ProjectAnswer {
  /** A catalogue applies and holds a project. Every failure counts as no. */
  active: boolean;
  projects: Listed[];
  source: 'teamwork' | 'farming' | null;
}

const NONE: ProjectAnswer = { active: false, projects: [], source: null };

/**
 * Copies just the three listed keys, so the remembered answer stays small. A failed request gives
 * an empty list and is therefore inactive, the same as a company without projects.
 */
function answerOf(source: ProjectAnswer['source'], result: Result<Listed[]>): ProjectAnswer {
  const projects = result.ok ? result.data.map(({ projectId, code, name }) => ({ projectId, code, name })) : [];
  return { active: projects.length > 0, projects, source };
}

/** Teamwork's projects go first. The farm's serve where there are none. */
async function ask(): Promise<ProjectAnswer> {
  // Access to any one of these three apps is enough. Without it no request is made and `NONE`
  // stands in for the answer.
  const teamwork = ['teamwork', 'accounting', 'inventory'].some(hasAppAccess)
    ? answerOf('teamwork', await companyData.rows('GET /teamwork/projects', 'projects?', { query: { limit: 500 } }))
    : NONE;
  // The farm is asked only if Teamwork gave no project, this deployment has the farming pages and
  // the member may use them.
  if (teamwork.active || !builtPages.includes('/contract-farming/') || !hasAppAccess('contract_farming'))
    return teamwork;
  return answerOf('farming', await companyData.rows('GET /contract-farming/projects', 'projects?'));
}

/**
 * Farm projects can be tagged but do not count here, so an active answer from 'farming' still
 * gives false.
 */
const opensProjectsMode = (answer?: ProjectAnswer) => answer?.source === 'teamwork' && answer.active;

const { known, resolve, forget } = createRememberedAnswer({
  key: 'vexla-projects:',
  lifetimeMs: 5 * MINUTE_MS,
  none: NONE,
  ask,
  onAnswer: (answer) => void usesProjectsHint.write(opensProjectsMode(answer)),
});

export const VexlaProjects = {
  resolve,
  /** The hint stays as it is until the next answer, so that the sidebar's entry does not blink. */
  invalidate(): void {
    // Forgetting comes first: listeners call `resolve` as soon as the event fires and would
    // otherwise be handed the old answer.
    forget();
    dispatchEvent(new Event(PROJECTS_CHANGED));
  },
  isActiveSync: () => opensProjectsMode(known()),
  label: () => lang('Project', 'Mradi'),
  // Gives '' for an unknown id, and also while no answer is known, since it never starts a
  // request.
  nameFor(projectId: string): string {
    const project = known()?.projects.find((listed) => listed.projectId === projectId);
    return project ? projectName(project) : '';
  },
};
