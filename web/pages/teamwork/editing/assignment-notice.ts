/*
 * Tells an assignee about a task by chat message and, if the teammate has a phone number, by SMS
 * and WhatsApp too. `notifyAssignee` starts both and returns at once, so its caller learns nothing
 * of how they end.
 */
import { companyData } from '#core/session/company-data.ts';
import { actingUserId, companyName } from '#core/session/session-store.ts';
import type { Teammate } from '../tasks/local-task.ts';
import type { TaskValues } from '../tasks/task-requests.ts';
import { findTeammate } from '../tasks/team.ts';

function tellByPhone({ name, phone }: Teammate, taskId: string, { title, dueDate, priority }: TaskValues): void {
  // 'urgent' and 'high' both become 'high' and the rest 'normal', while the template variable
  // keeps the task's own priority word.
  const notification = {
    templateKey: 'task_assigned',
    priority: priority === 'urgent' || priority === 'high' ? 'high' : 'normal',
    recipientPhone: phone,
    recipientName: name,
    metadata: { source: 'teamwork.task_assigned', taskId },
    variables: {
      employee_name: name,
      task_title: title,
      due_date: dueDate || 'no due date',
      priority,
      assigner_name: companyName() || 'Your teammate',
      company_name: companyName() || 'Vexla',
    },
  };
  for (const channel of ['sms', 'whatsapp'] as const) {
    void companyData.call('POST /notifications/send', { body: { ...notification, channel } });
  }
}

async function tellInChat(name: string, id: string, task: TaskValues, isUpdate: boolean): Promise<void> {
  const { title, description, dueDate: due, priority, status } = task;
  // An empty due date or description leaves a falsy entry, which the filter drops before joining.
  // A task with neither yields two lines, title and priority.
  const lines = [
    `${isUpdate ? 'Task reassigned to you' : 'New task for you'}: **${title}**`,
    due && `Due: ${due}`,
    `Priority: ${priority}`,
    description && `\n${description}`,
  ];
  const { VxChat } = await import('#features/chat/vx-chat.ts');
  VxChat.postTaskAssignment({
    fromUserId: actingUserId(),
    toUserId: `u-${task.assignee}`,
    toUserName: name,
    text: lines.filter(Boolean).join('\n'),
    task: { id, title, status, due, priority },
  });
}

/** A notice never holds up, or fails, the save that raised it. */
export function notifyAssignee(taskId: string, task: TaskValues, isUpdate: boolean): void {
  const teammate = findTeammate(task.assignee);
  // An assignee who is not found still gets the chat message, under a general name. The catch also
  // covers a failed import of the chat module.
  tellInChat(teammate?.name ?? 'teammate', taskId, task, isUpdate).catch(() => undefined);
  if (teammate?.phone) tellByPhone(teammate, taskId, task);
}
