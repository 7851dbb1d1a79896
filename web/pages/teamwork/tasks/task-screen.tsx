/*
 * Frames a task view with the title, the main button for a new task, further actions, and the
 * loading state. It keeps the three task sources fresh while the screen is mounted and draws the
 * view once tasks are available. If a later read fails while older tasks are at hand, a notice
 * appears above the view, which stays in place.
 */
import { FolderPlus, MessageSquarePlus } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { lang } from '#core/language.ts';
import { runPageAction } from '#core/page-navigation.ts';
import { useFresh } from '#core/requests/resource.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import type { ScreenAction } from '#ui/screen/screen-actions.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { openProjectModal, openTaskModal } from './open-dialogs.ts';
import { serverTasks, taskDetails, taskGroups, tasks } from './task-store.ts';
import { TASK_WORDS } from './task-terms.ts';

/**
 * Fifteen seconds, shared by the three sources so that they age together.
 */
const FRESH_MS = 15_000;
/**
 * The notice takes both its statuses and its retry from this list, so a source added here is
 * covered by the two at once.
 */
const SOURCES = [serverTasks, taskDetails, taskGroups];

function StaleNotice() {
  // Each is looked at, so that all are asked for at once.
  const statuses = SOURCES.map(({ pulled }) => pulled.state.value.status);
  // Without any server tasks there is nothing old to warn about, and the Loaded element below
  // reports the failure instead. Otherwise one failed source of the three is enough.
  if (!serverTasks.data || !statuses.includes('failed')) return null;
  // Reloads all three, including those that succeeded, so the tasks and their details come from
  // about the same moment.
  const retry = () => Promise.all(SOURCES.map((source) => source.reload()));
  return (
    <Notice
      tone="warning"
      actions={
        <Button size="small" onClick={retry}>
          {WORDS.retry()}
        </Button>
      }
    >
      {lang(
        'The latest changes could not be loaded. This is what this device last saw.',
        'Mabadiliko ya karibuni hayakupakiwa. Hiki ndicho kifaa hiki kilichoona mara ya mwisho.',
      )}
    </Notice>
  );
}

/**
 * Apart from the children and moreActions, these props go on to Screen as they are.
 */
interface TaskScreenProps {
  title: string;
  description?: string | undefined;
  controls?: ComponentChildren;
  /** In place of the usual ones. */
  moreActions?: ScreenAction[];
  /** Drawn once there are tasks to draw it from. */
  children: ComponentChildren;
}

export function TaskScreen({ children, moreActions, ...screen }: TaskScreenProps) {
  // Written out as separate calls, since hooks must run in the same order on every render.
  useFresh(serverTasks.pulled, FRESH_MS);
  useFresh(taskDetails.pulled, FRESH_MS);
  useFresh(taskGroups.pulled, FRESH_MS);
  const usualActions = [
    {
      label: TASK_WORDS.taskGroup(),
      icon: FolderPlus,
      hint: lang(
        'A colour label for grouping tasks on the board. For a real job with a budget and costs, switch to Projects.',
        'Lebo ya rangi ya kupanga kazi ubaoni. Kwa kazi halisi yenye bajeti na gharama, nenda kwenye Miradi.',
      ),
      // Wrapped in a function so that nothing the caller of run may pass is taken for a group to
      // edit.
      run: () => openProjectModal(),
    },
    { label: lang('New chat', 'Gumzo jipya'), icon: MessageSquarePlus, run: () => runPageAction('openNewChat') },
  ];
  // An empty moreActions list removes the usual actions, since they return only when the prop is
  // left out.
  return (
    <Screen
      {...screen}
      mainAction={{ label: TASK_WORDS.newTask(), run: () => openTaskModal() }}
      moreActions={moreActions ?? usualActions}
    >
      <StaleNotice />
      <Loaded resource={tasks} failed={lang('Tasks could not be loaded.', 'Kazi hazikupakiwa.')}>
        {() => children}
      </Loaded>
    </Screen>
  );
}
