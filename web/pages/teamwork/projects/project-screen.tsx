/*
 * Gives project screens a common frame: a picker for the open project, a Manage menu, an optional
 * main action and the body of the page. `ProjectScreen` reads the open project from the shared
 * signals and passes it to the body and to the actions. Choosing another project in the picker
 * changes that shared state, and the screen follows. When the list has loaded and is empty,
 * `NoProject` takes the place of the body.
 */
import { FolderKanban, Plus, Settings2 } from 'lucide-preact';
import { type ComponentChildren, Fragment } from 'preact';
import { projectName } from '#contract/teamwork/project-name.ts';
import type { Project } from '#contract/teamwork/project.ts';
import { lang } from '#core/language.ts';
import type { Resource } from '#core/requests/resource.ts';
import { Button } from '#ui/actions/button.tsx';
import type { Action } from '#ui/actions/menu.tsx';
import { Card } from '#ui/display/card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { may, openProject, projectList, projects, selectProject } from './project-data.ts';
import { PROJECT_WORDS } from './project-terms.ts';

/**
 * Imported on demand, so a screen can be drawn before the form and dialog code has been fetched.
 */
const form = () => import('./record/project-form.tsx');
const dialogs = () => import('./record/project-dialogs.tsx');

/**
 * Serves both the Manage menu and the button of the empty state. The form is opened without a
 * project, which makes it a new one.
 */
export const newProjectModal = async () => void (await form()).openProjectForm();

/**
 * Tells a refusal by the server from other failures: a 403 gives true, while a 500 or a resource
 * still loading gives false. It needs only `state`, so any resource can be passed.
 */
export const isForbidden = ({ state }: Pick<Resource<unknown>, 'state'>) =>
  state.value.status === 'failed' && state.value.failure.status === 403;

/**
 * Permissions are read each time the list is built. An action the user may not take is left as
 * `false` in its place, and the handover check is offered whatever the flags say.
 */
function projectActions(project: Project) {
  const manages = may('manageProjects');
  return [
    manages && {
      label: lang('Edit project', 'Hariri mradi'),
      // `forDialog` may return nothing, in which case the optional call leaves the form closed.
      run: async () => void (await forDialog(form()))?.openProjectForm(project),
    },
    may('editPlan') && {
      label: lang('Freeze baseline', 'Funga mpango wa awali'),
      run: async () => (await dialogs()).freezeBaseline(project),
    },
    {
      label: lang('Handover check', 'Ukaguzi wa makabidhiano'),
      run: async () => (await forDialog(dialogs()))?.handoverCheck(project),
    },
    manages && {
      label: lang('Save as template', 'Hifadhi kama kiolezo'),
      run: async () => (await dialogs()).saveAsTemplate(project),
    },
    manages && { label: PROJECT_WORDS.newProject(), startsGroup: true, run: newProjectModal },
  ];
}

function NoProject() {
  // Also chooses the text: someone who cannot create a project is told who can, and gets no
  // button.
  const manages = may('manageProjects');
  const action = manages && (
    <Button variant="primary" icon={Plus} onClick={newProjectModal}>
      {PROJECT_WORDS.newProject()}
    </Button>
  );
  return (
    <Card>
      <EmptyState icon={FolderKanban} title={PROJECT_WORDS.noProjects()} action={action}>
        {manages
          ? lang(
              'Create one to keep its plan, prices and site records here.',
              'Unda mmoja ili mpango, bei na kumbukumbu zake zikae hapa.',
            )
          : lang('A project manager creates the first one.', 'Meneja wa miradi huunda wa kwanza.')}
      </EmptyState>
    </Card>
  );
}

interface ProjectScreenProps {
  title: string;
  /**
   * Here `run` takes the project, unlike in a plain `Action`; `ProjectScreen` supplies it. `false`
   * is allowed so that a screen can write `may('editPlan') && { ... }`.
   */
  mainAction?: (Omit<Action, 'run'> & { run: (project: Project) => unknown }) | false;
  /** Drawn afresh for each project. */
  Body: (props: { project: Project }) => ComponentChildren;
}

/** A screen about the open project, under the bar that chooses it. */
export function ProjectScreen({ title, mainAction, Body }: ProjectScreenProps) {
  // Undefined while there are no projects, and then the picker, the Manage menu and the main
  // action are all left out. The body sits in a fragment keyed by the project's id, so a switch of
  // project mounts it anew and no local state carries over from the last one.
  const project = openProject.value;
  // Follows the order of the loaded list, whose first entry is also the project opened when none
  // is chosen.
  const options = projects.value.map((one) => ({ value: one.projectId, label: projectName(one) }));
  return (
    <Screen
      title={title}
      controls={
        project && (
          <FilterSelect<string>
            id="pmProjectSelect"
            label={PROJECT_WORDS.project()}
            options={options}
            value={project.projectId}
            onChange={selectProject}
          />
        )
      }
      moreActions={[project && { label: lang('Manage', 'Simamia'), icon: Settings2, actions: projectActions(project) }]}
      mainAction={project && mainAction && { ...mainAction, run: () => void mainAction.run(project) }}
    >
      <Loaded resource={projectList} failed={lang('Projects could not be loaded.', 'Miradi haikupakiwa.')}>
        {() => <Fragment key={project?.projectId}>{project ? <Body project={project} /> : <NoProject />}</Fragment>}
      </Loaded>
    </Screen>
  );
}
