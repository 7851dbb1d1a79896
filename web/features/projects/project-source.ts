import { MINUTE_MS } from '#contract/durations.ts';
import { type Project, projectName } from '#contract/teamwork/project.ts';
import { builtPages } from '#core/deployment.ts';
import { lang } from '#core/language.ts';
import type { Result } from '#core/request.ts';
import { hasAppAccess } from '#core/session/access.ts';
import { companyData } from '#core/session/company-data.ts';
import { tenantId } from '#core/session/session-store.ts';
import { tenantJson } from '#core/tenant-storage.ts';
import { usesProjectsHint } from './sidebar-hint.ts';

export const PROJECTS_CHANGED = 'vexla-projects-changed';

const CACHE_TTL_MS = 5 * MINUTE_MS;

type Listed = Pick<Project, 'projectId' | 'code' | 'name'>;

export interface ProjectAnswer {
  /** A catalogue applies and holds a project. Every failure counts as no. */
  active: boolean;
  projects: Listed[];
  source: 'teamwork' | 'farming' | null;
}

type Remembered = ProjectAnswer & { tenantId: string; at: number };

const NONE: ProjectAnswer = { active: false, projects: [], source: null };

const device = tenantJson<Remembered>('vexla-projects:');
let memory: Remembered | undefined;
let inFlight: Promise<ProjectAnswer> | undefined;

function answerOf(source: ProjectAnswer['source'], result: Result<Listed[]>): ProjectAnswer {
  const projects = result.ok ? result.data.map(({ projectId, code, name }) => ({ projectId, code, name })) : [];
  return { active: projects.length > 0, projects, source };
}

/** Teamwork's projects go first. The farm's serve where there are none. */
async function ask(): Promise<ProjectAnswer> {
  const teamwork = ['teamwork', 'accounting', 'inventory'].some(hasAppAccess)
    ? answerOf('teamwork', await companyData.rows('GET /teamwork/projects', 'projects?', { query: { limit: 500 } }))
    : NONE;
  if (teamwork.active || !builtPages.includes('/contract-farming/') || !hasAppAccess('contract_farming'))
    return teamwork;
  return answerOf('farming', await companyData.rows('GET /contract-farming/projects', 'projects?'));
}

function remembered(): Remembered | undefined {
  return [memory, device.read() ?? undefined].find(
    (kept) => kept?.tenantId === tenantId() && Date.now() - kept.at < CACHE_TTL_MS,
  );
}

const opensProjectsMode = (answer?: ProjectAnswer) => answer?.source === 'teamwork' && answer.active;

async function resolve(force = false): Promise<ProjectAnswer> {
  if (!tenantId()) return NONE;
  memory = remembered();
  const known = force ? undefined : (memory ?? inFlight);
  if (known) return known;

  const asked = ask();
  inFlight = asked;
  const answer = await asked;
  // An answer that was asked for before an invalidation is not remembered over it.
  if (inFlight !== asked) return answer;
  inFlight = undefined;
  memory = { ...answer, tenantId: tenantId(), at: Date.now() };
  device.write(memory);
  usesProjectsHint.write(opensProjectsMode(answer));
  return answer;
}

export const VexlaProjects = {
  resolve,
  /** The hint stays as it is until the next answer, so that the sidebar's entry does not blink. */
  invalidate(): void {
    memory = undefined;
    inFlight = undefined;
    device.write(null);
    dispatchEvent(new Event(PROJECTS_CHANGED));
  },
  isActiveSync: () => opensProjectsMode(remembered()),
  label: () => lang('Project', 'Mradi'),
  nameFor(projectId: string): string {
    const project = memory?.projects.find((listed) => listed.projectId === projectId);
    return project ? projectName(project) : '';
  },
};
