/*
 * Starts the teamwork page with its two modes, tasks and projects, and declares their actions,
 * sections and phone home screen. Heavier parts are imported when an action, a link or a search
 * first needs them. Labels are functions, so the language is read when they are called and not
 * when this module loads. Once the page is ready, chat is started and the objects shared with
 * other features are filled in.
 */
import { FolderKanban, FolderPlus, ListTodo, SquarePlus } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { afterFirstReads } from '#core/requests/page-reads.ts';
import { tenantId } from '#core/session/session-store.ts';
import { TW } from '#features/chat/host-page.ts';
import { startModulePage } from '#shell/start-module-page.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { chatActions, startChatSoon } from './chat/navigation.ts';
import { may } from './projects/project-data.ts';
import { PROJECT_SECTIONS } from './projects/project-sections.ts';
import { openProjectModal, openTaskModal, taskActions } from './tasks/open-dialogs.ts';
import { TASK_SECTIONS } from './tasks/task-sections.ts';

/**
 * Repeated calls are cheap, because a module is evaluated once and later imports give the same
 * instance.
 */
const pageObject = () => import('./tasks/page-object.ts');

let hasOpenedLink = false;

/** An address may name a task under three keys; the first counts. */
async function openLinkedTask(taskId: string): Promise<void> {
  if (hasOpenedLink) return;
  // Set before the first await, so that a second key in the same address finds it already true and
  // does not open another dialog.
  hasOpenedLink = true;
  await (await forDialog(pageObject()))?.openLinkedTask(taskId);
}

/**
 * The steps run one after another: the source is published to TW after the first reads and the
 * task actions are through, and the project source is resolved last. A failure in one step stops
 * those after it.
 */
async function joinNeighbours(): Promise<void> {
  await afterFirstReads();
  await taskActions();
  TW.value = (await pageObject()).taskSource;
  await (await import('#features/projects/project-source.ts')).VexlaProjects.resolve();
}

startModulePage({
  module: 'teamwork',
  modes: {
    label: () => lang('Teamwork mode', 'Upande wa Kazi za Timu'),
    // The tenant is part of the key, so the mode remembered for one tenant does not carry over to
    // another in the same browser.
    storageKey: () => `vexla-tw-mode-${tenantId()}`,
    list: [
      {
        id: 'tasks',
        label: () => lang('Tasks', 'Kazi'),
        icon: ListTodo,
        sections: TASK_SECTIONS,
        actions: {
          openTaskModal: {
            label: () => lang('New task', 'Kazi mpya'),
            icon: SquarePlus,
            // The wrapper drops whatever arguments the caller passes, so the dialog opens without
            // any.
            run: () => openTaskModal(),
            linkable: true,
          },
          openProjectModal: {
            label: () => lang('Task Group', 'Kundi la Kazi'),
            icon: FolderPlus,
            run: () => openProjectModal(),
            linkable: true,
          },
          ...chatActions,
        },
        phoneHome: {
          load: () => import('./reports/home-figures.ts'),
          rail: [
            { action: 'openTaskModal', label: () => lang('Task', 'Kazi') },
            { action: 'openProjectModal', label: () => lang('Project', 'Mradi') },
            { action: 'openNewChat', label: () => lang('Chat', 'Gumzo') },
          ],
          tiles: ['mytasks', 'board', 'list', 'table', 'calendar', 'timeline', 'time', 'chat', 'travfd', 'reports'],
        },
      },
      {
        id: 'projects',
        label: () => lang('Projects', 'Miradi'),
        icon: FolderKanban,
        sections: PROJECT_SECTIONS,
        actions: {
          newProjectModal: {
            label: () => lang('New project', 'Mradi mpya'),
            icon: FolderPlus,
            // Checked through a function, so the permission is looked up when asked for and not at
            // load time.
            visible: () => may('manageProjects'),
            run: async () => void (await import('./projects/record/project-form.tsx')).openProjectForm(),
            linkable: true,
          },
        },
      },
    ],
  },
  recordOpeners: { taskId: openLinkedTask, task: openLinkedTask, openTask: openLinkedTask },
  searchRecords: async (query) => (await import('./search-records.ts')).searchRecords(query),
  published: () => import('./published.ts'),
  // Both start together, so chat does not wait for the slower chain of reads in joinNeighbours.
  onReady: () => Promise.all([startChatSoon(), joinNeighbours()]),
});
