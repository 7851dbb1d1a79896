/*
 * Holds the dialogs and requests behind the housekeeping and maintenance lists. Creating and
 * editing go through form dialogs, whose typed values are reshaped into a request body on submit.
 * Starting, reopening and deleting are single requests without a form. In the forms an unassigned
 * person is an empty string, and in the request body it is null, so each submit converts it.
 */
import type { HousekeepingTask, MaintenanceTicket, TaskInput, TicketInput } from '#contract/hotel/rooms.ts';
import { lang } from '#core/language.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Fields } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { hotelData } from '../hotel-data.ts';
import { completeHousekeepingTask, createHousekeepingTask, createMaintenanceTicket } from '../hotel-writes.ts';
import { RoomField, StaffField } from '../pickers.tsx';
import { failedElsewhere, HOTEL_WORDS, roomName, severities, taskTypes, ticketStatuses } from '../terms.ts';

/**
 * Sent as the item code when a quantity was typed but the code was left blank. It is also the
 * placeholder, so the user sees what a blank field means.
 */
const USUAL_ITEM_CODE = 'LINEN-STD';

/**
 * The form needs a string for the assignee, where a record may hold null. An empty string stands
 * for nobody.
 */
type Assignable<Work> = Work & { assignedToUserId: string };
/**
 * The part of a ticket that is typed both when it is raised and when it is updated. Status and
 * assignee belong to the update alone.
 */
type Fault = Omit<TicketInput, 'status' | 'assignedToUserId'>;

const roomRequired = () => lang('Room is required', 'Chumba kinahitajika');

/**
 * Serves new and stored tasks alike: a missing room becomes an empty string and a missing type
 * becomes cleaning. The assignee needs ?? because a default in the pattern would not replace null.
 */
function taskValues({ roomId = '', taskType = 'cleaning', assignedToUserId }: Partial<HousekeepingTask>) {
  return { roomId, taskType, assignedToUserId: assignedToUserId ?? '' };
}

/**
 * The start values only fill the fields, while the stored task decides between editing and
 * creating. A room given by addTask is therefore prefilled but still leads to a new task.
 */
function openTaskForm(start: Partial<HousekeepingTask>, stored?: HousekeepingTask) {
  const taskId = stored?.taskId;
  return openFormDialog<Assignable<TaskInput>, unknown>({
    title: taskId ? lang('Edit task', 'Hariri kazi') : lang('New task', 'Kazi mpya'),
    size: 'small',
    initial: taskValues(start),
    record: editedRecord(() => hotelData.rows('GET /hotel/tasks', 'tasks'), 'taskId', stored, taskValues),
    submit(typed) {
      // An empty assignee is turned back into null, which means nobody is assigned.
      const body = { ...typed, assignedToUserId: typed.assignedToUserId || null };
      return taskId
        ? hotelData.call('PUT /hotel/tasks/:taskId', { params: { taskId }, body })
        : createHousekeepingTask(body);
    },
    failure: HOTEL_WORDS.failed(),
    success: taskId ? lang('Task updated', 'Kazi imesasishwa') : lang('Task created', 'Kazi imeongezwa'),
    body: ({ fields }) => (
      <>
        <RoomField field={fields.roomId} required={roomRequired()} />
        <SelectField label={lang('Task type', 'Aina ya kazi')} field={fields.taskType} options={taskTypes.options()} />
        <StaffField field={fields.assignedToUserId} />
      </>
    ),
  });
}

export const addTask = (roomId = '') => openTaskForm({ roomId });
export const editTask = (task: HousekeepingTask) => openTaskForm(task, task);

export function startTask(task: HousekeepingTask) {
  return runRequest({
    request: () => hotelData.call('POST /hotel/tasks/:taskId/start', { params: task }),
    success: lang('Task started', 'Kazi imeanza'),
    failure: HOTEL_WORDS.failed(),
  });
}

/**
 * Asks which stock item was used, and how many, before the task is completed.
 */
export function completeTask({ taskId, roomNumber }: HousekeepingTask) {
  return openFormDialog({
    title: lang('Complete task', 'Kamilisha kazi'),
    description: roomName(roomNumber),
    size: 'small',
    initial: { itemCode: '', used: 0 },
    submit({ itemCode, used }) {
      // Fractions are cut off, so 2.9 counts as 2 and 0.5 as 0. A quantity that is not above zero
      // sends an empty usage list, even if an item code was typed.
      const quantity = Math.trunc(used);
      return completeHousekeepingTask(
        taskId,
        quantity > 0 ? [{ itemCode: itemCode.trim() || USUAL_ITEM_CODE, quantity }] : [],
      );
    },
    failure: lang('Failed to complete', 'Imeshindwa kukamilisha'),
    success: lang('Task completed', 'Kazi imekamilika'),
    body: ({ fields }) => (
      <>
        <TextField
          label={lang('Item code', 'Msimbo wa bidhaa')}
          placeholder={USUAL_ITEM_CODE}
          field={fields.itemCode}
        />
        <NumberField
          label={lang('Quantity used', 'Idadi iliyotumika')}
          hint={lang(
            'It is taken out of stock. Leave it empty if nothing was used.',
            'Hutolewa kwenye stoki. Acha wazi kama hakuna kilichotumika.',
          )}
          field={fields.used}
        />
      </>
    ),
  });
}

/**
 * The question names the stock that goes back, for example "LINEN-STD × 2", when the task has
 * usage. With no usage the joined text is empty and only the plain question is asked. A 404 or 405
 * reply is answered with the advice to correct the stock in Inventory.
 */
export function reopenTask({ taskId, roomNumber, usage = [] }: HousekeepingTask) {
  const used = usage.map(({ itemCode, quantity }) => `${itemCode} × ${quantity}`).join(', ');
  const question = lang(`Reopen this task of room ${roomNumber}?`, `Fungua tena kazi hii ya chumba ${roomNumber}?`);
  return runRequest({
    confirm: used ? `${question} ${lang(`${used} goes back into stock.`, `${used} itarudi kwenye stoki.`)}` : question,
    request: () => hotelData.call('POST /hotel/tasks/:taskId/reopen', { params: { taskId } }),
    success: lang('Task in progress again', 'Kazi inaendelea tena'),
    failure: failedElsewhere(
      lang(
        'This server cannot reopen a task. Correct the stock in Inventory.',
        'Seva hii haiwezi kufungua kazi tena. Rekebisha idadi kwenye Stoki.',
      ),
    ),
  });
}

export function deleteTask(task: HousekeepingTask) {
  return runRequest({
    confirm: { message: lang('Delete this task?', 'Futa kazi hii?'), danger: true },
    request: () => hotelData.call('DELETE /hotel/tasks/:taskId', { params: task }),
    success: lang('Task deleted', 'Kazi imefutwa'),
    failure: HOTEL_WORDS.failed(),
  });
}

/**
 * Drawn by both ticket dialogs. The update form has more fields than these, and it draws the
 * status and the assignee itself.
 */
function FaultFields({ fields }: { fields: Fields<Fault> }) {
  return (
    <>
      <TextField
        label={lang('Title', 'Kichwa')}
        field={fields.title}
        maxLength={254}
        required={lang('Title is required', 'Kichwa kinahitajika')}
        wide
      />
      <RoomField field={fields.roomId} required={roomRequired()} />
      <SelectField label={HOTEL_WORDS.severity()} field={fields.severity} options={severities.options()} />
      <TextAreaField label={WORDS.description()} field={fields.description} wide />
    </>
  );
}

/**
 * Picks the four shared fields by name and trims the texts. Given the wider update form, it drops
 * the status and the assignee, so updateTicket has to add them again.
 */
const sentFault = ({ roomId, severity, title, description }: Fault) => ({
  roomId,
  severity,
  title: title.trim(),
  description: description.trim(),
});

/**
 * The ticket starts with low severity, and the room is prefilled only when the caller gives one.
 */
export function raiseTicket(roomId = '') {
  return openFormDialog<Fault, unknown>({
    title: lang('New ticket', 'Tiketi mpya'),
    initial: { roomId, severity: 'low', title: '', description: '' },
    submit: (fault) => createMaintenanceTicket(sentFault(fault)),
    failure: HOTEL_WORDS.failed(),
    success: lang('Ticket created', 'Tiketi imefunguliwa'),
    body: ({ fields }) => <FaultFields fields={fields} />,
  });
}

/**
 * Gives the dialog its initial values and also goes to editedRecord, so the form and the stored
 * row have the same shape. A null description or assignee becomes an empty string, as the fields
 * hold text.
 */
const ticketValues = ({ roomId, severity, title, description, status, assignedToUserId }: MaintenanceTicket) => ({
  roomId,
  severity,
  title,
  description: description ?? '',
  status,
  assignedToUserId: assignedToUserId ?? '',
});

export function updateTicket(ticket: MaintenanceTicket) {
  return openFormDialog<Assignable<TicketInput>, unknown>({
    title: lang('Update ticket', 'Sasisha tiketi'),
    initial: ticketValues(ticket),
    record: editedRecord(() => hotelData.rows('GET /hotel/tickets', 'tickets'), 'ticketId', ticket, ticketValues),
    // The body is built from named fields: the trimmed fault, then the status, then the assignee
    // with an empty string turned into null.
    submit: (typed) =>
      hotelData.call('PUT /hotel/tickets/:ticketId', {
        params: ticket,
        body: { ...sentFault(typed), status: typed.status, assignedToUserId: typed.assignedToUserId || null },
      }),
    failure: HOTEL_WORDS.failed(),
    success: lang('Ticket updated', 'Tiketi imesasishwa'),
    body: ({ fields }) => (
      <>
        <SelectField label={WORDS.status()} field={fields.status} options={ticketStatuses.options()} />
        <StaffField field={fields.assignedToUserId} />
        <FaultFields fields={fields} />
      </>
    ),
  });
}

/**
 * The question is marked as dangerous, as it is for deleting a task. The boolean or other outcome
 * of runRequest is passed back to the row action.
 */
export function deleteTicket(ticket: MaintenanceTicket) {
  return runRequest({
    confirm: { message: lang('Delete this ticket?', 'Futa tiketi hii?'), danger: true },
    request: () => hotelData.call('DELETE /hotel/tickets/:ticketId', { params: ticket }),
    success: lang('Ticket deleted', 'Tiketi imefutwa'),
    failure: HOTEL_WORDS.failed(),
  });
}
