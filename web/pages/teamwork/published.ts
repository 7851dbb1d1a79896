import { showSection } from '#core/page-navigation.ts';
import { chooseMode } from '#shell/sections/section-navigation.ts';
import { projectList, selectProject } from './projects/project-data.ts';
import { openProjectModal, openTaskDetail, openTaskModal } from './tasks/open-dialogs.ts';
import { taskSource } from './tasks/page-object.ts';
import { tasks } from './tasks/task-store.ts';

export const VEXLA_MODULE = 'teamwork';

export const TW = {
  ...taskSource,
  openTaskModal: () => openTaskModal(),
  openProjectModal: () => openProjectModal(),
  openTaskDetail,
  refreshAll: tasks.reload,
  syncBackendTasks: (callback?: () => void) => tasks.reload().then(callback),
};

export const TWProjects = {
  setMode: chooseMode,
  openTab: (tab?: string) => showSection(tab || 'portfolio'),
  selectProject,
  reloadProjects: () => projectList.reload(),
};
