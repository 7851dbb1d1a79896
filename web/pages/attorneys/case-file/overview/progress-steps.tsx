/*
 * Shows the progress steps of a case and saves changes to them. ProgressSteps switches between
 * StepEditor, where the titles are edited as lines of text, and StepList, where steps are ticked
 * and dated one at a time. Both hand the shared save function the new list and the list it was
 * made from. StepList works through useQuickChanges, which displays a change before it is stored
 * and sends the requests in order. A successful save puts the resulting milestones into the
 * source's pack.
 */
import { useRef, useState } from 'preact/hooks';
import type { MatterPack } from '#contract/attorneys/case-records.ts';
import { type Matter, type Milestone, stepsFromLines } from '#contract/attorneys/matter.ts';
import { wholePercentOf } from '#contract/numbers.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import type { Result } from '#core/requests/request.ts';
import type { Resource } from '#core/requests/resource.ts';
import { saveEntries } from '#core/saves/save-entries.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { useUnsavedGuard } from '#ui/overlay/unsaved-guard.ts';
import { Row } from '#ui/screen/layout.tsx';
import { may } from '../../access.ts';
import { firm, readCase } from '../../firm-data.ts';
import { firmFailure } from '../../firm-failures.ts';
import './progress-steps.css';

interface StepsProps {
  steps: Milestone[];
  /** Puts what differs from the steps shown on those that are stored now. */
  save: (steps: Milestone[], shown: Milestone[]) => Promise<Result>;
}

function StepEditor({ steps: stored, save, onClose }: StepsProps & { onClose: () => void }) {
  // Without a setter, the state keeps the list as it was when the editor opened. If steps followed
  // the props, a reload during typing would swap the base for one that the text was not made from.
  const [steps] = useState(stored);
  const form = useForm({
    initial: { lines: steps.map(({ title }) => title).join('\n') },
    // The lines carry titles only, so the old steps go along as the one source here of ids,
    // statuses and due dates.
    submit: ({ lines }) => save(stepsFromLines(lines, steps), steps),
    onSaved: onClose,
    failure: firmFailure(),
  });
  useUnsavedGuard(() => form.dirty.value);
  const footer = (
    <Row>
      <SubmitButton of={form} />
      <Button onClick={onClose}>{WORDS.cancel()}</Button>
    </Row>
  );
  return (
    <Form id="attMilestonesForm" form={form} columns={1} footer={footer}>
      <TextAreaField
        autoFocus
        rows={5}
        field={form.fields.lines}
        aria-label={lang('Progress steps', 'Hatua za maendeleo')}
        hint={lang(
          'One step per line, in order. Leave empty to stop tracking progress on this case.',
          'Hatua moja kwa kila mstari, kwa mpangilio. Acha wazi ili kuacha kufuatilia maendeleo ya shauri hili.',
        )}
        placeholder={lang(
          'Name search\nDocuments signed\nFiled at BRELA\nCertificate issued',
          'Utafutaji wa jina\nNyaraka zimesainiwa\nImewasilishwa BRELA\nCheti kimetolewa',
        )}
      />
    </Form>
  );
}

/** Each change saves the whole list, so changes show at once and are sent one after another. */
function useQuickChanges({ steps: stored, save }: StepsProps) {
  // Undefined means that no change is waiting and the stored steps are shown.
  const [unsaved, setUnsaved] = useState<Milestone[]>();
  // A ref keeps the chain across renders without causing any. It starts resolved, so the first
  // change need not wait for another.
  const queue = useRef<Promise<unknown>>(Promise.resolve());
  const steps = unsaved ?? stored;

  function change(index: number, changes: Partial<Milestone>) {
    // Builds on the steps as shown, waiting changes included. With A and B pending, ticking A and
    // then B at once gives done, done for the second save, which is compared with done, pending.
    const next = steps.map((step, at) => (at === index ? { ...step, ...changes } : step));
    setUnsaved(next);
    // Each request starts after the one before has ended. The last step clears the shown list only
    // if no newer change has replaced it: when the save for A ends after B was ticked, latest is
    // B's list and stays. It also runs once a failed request has been reported, and then the
    // stored steps return.
    queue.current = queue.current
      .then(() => runRequest({ request: () => save(next, steps), failure: firmFailure() }))
      .then(() => setUnsaved((latest) => (latest === next ? undefined : latest)));
  }

  return { steps, change };
}

function StepList(props: StepsProps) {
  const { steps, change } = useQuickChanges(props);
  // One step of four done gives 25. ProgressSteps shows this list only when there is at least one
  // step, so the total is not zero here.
  const percent = wholePercentOf(steps.filter(({ status }) => status === 'done').length, steps.length);
  // Users without the permission still see the ticks and dates, but cannot change them.
  const disabled = !may('matters.write');
  return (
    <>
      <Progress label={lang('Steps done', 'Hatua zilizokamilika')} value={percent} detail={`${percent}%`} />
      <ol class="plain-list">
        {steps.map(({ milestoneId, title, status, dueDate = '' }, index) => (
          <li key={milestoneId} class="progress-step">
            <CheckboxField
              label={title}
              disabled={disabled}
              value={status === 'done'}
              onChange={(isDone) => change(index, { status: isDone ? 'done' : 'pending' })}
            />
            <DateField
              aria-label={`${lang('Target date', 'Tarehe lengwa')}: ${title}`}
              disabled={disabled}
              value={dueDate}
              onChange={(day) => day !== dueDate && change(index, { dueDate: day })}
            />
          </li>
        ))}
      </ol>
    </>
  );
}

export function ProgressSteps({ matter, source }: { matter: Matter; source: Resource<MatterPack | undefined> }) {
  const [isEditing, setEditing] = useState(false);
  const { matterId, milestones: steps = [] } = matter;

  // before is the list the user was looking at and mine is what they made of it; entries are
  // matched by milestoneId.
  async function save(mine: Milestone[], before: Milestone[]) {
    const saved = await saveEntries({
      before,
      mine,
      idField: 'milestoneId',
      // Fetches the stored list anew instead of relying on the one on screen. A case without
      // milestones gives an empty list.
      read: async () => mapResult(await readCase(matterId), ({ detail }) => detail.milestones ?? []),
      send: (milestones) =>
        firm.call('PUT /attorneys/matters/:matterId/milestones', { params: { matterId }, body: { milestones } }),
    });
    // Runs on success only, so a failed save leaves the pack alone. The steps come from the result
    // and not from mine, and the pack is copied, not altered; if there is no pack, none is made
    // up.
    if (saved.ok)
      source.update((pack) => pack && { ...pack, detail: { ...pack.detail, milestones: saved.data.milestones ?? [] } });
    return saved;
  }

  const edit = !isEditing && may('matters.write') && (
    <Button size="small" onClick={() => setEditing(true)}>
      {steps.length > 0 ? lang('Edit steps', 'Hariri hatua') : lang('Add steps', 'Ongeza hatua')}
    </Button>
  );
  // Exactly one of the three parts is shown. Closing the editor unmounts it, so the next opening
  // starts from the current steps.
  return (
    <Card title={lang('Progress steps', 'Hatua za maendeleo')} actions={edit}>
      {isEditing && <StepEditor steps={steps} save={save} onClose={() => setEditing(false)} />}
      {!isEditing && steps.length > 0 && <StepList steps={steps} save={save} />}
      {!isEditing && steps.length === 0 && (
        <Text tone="neutral">
          {lang(
            'Optional — for project work like company registration. The client sees the steps and a progress bar.',
            'Si lazima — kwa kazi kama usajili wa kampuni. Mteja huona hatua na kiwango cha maendeleo.',
          )}
        </Text>
      )}
    </Card>
  );
}
