/*
 * Opens a drawer in which an activity is typed, dictated or resumed from a draft, and then saved.
 * valuesOf builds the form's values from a seed and any stored draft it names. An effect keeps the
 * form in the draft store as it changes, and the draft is cleared after a successful save or when
 * it is discarded. The Drafts tab lists that same store, and opening an entry loads it into the
 * form. Dictated fields pass through mergeAiFields and keptTogether before they reach the form.
 */
import { useSignal, useSignalEffect } from '@preact/signals';
import { X } from 'lucide-preact';
import { useEffect, useRef } from 'preact/hooks';
import { dayAndTimeOf } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { randomUuid } from '#core/uuid.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Text } from '#ui/display/text.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { DateTimeField } from '#ui/form/date-field.tsx';
import { FormContext } from '#ui/form/form-context.ts';
import { FormMessage, SubmitButton } from '#ui/form/form.tsx';
import { mayClose } from '#ui/form/save-hold.ts';
import { type FormState, useForm } from '#ui/form/use-form.ts';
import { CancelButton, Drawer } from '#ui/overlay/dialog.tsx';
import { openDialog, useCloseGuard } from '#ui/overlay/open-dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { Dictation } from '../dictation/dictation.tsx';
import { matters } from '../firm-data.ts';
import { firmFailure } from '../firm-failures.ts';
import { caseLabel, clientLabel } from '../labels/record-names.ts';
import { activityKinds } from '../labels/terms.ts';
import { AttachmentsField } from './case-files.tsx';
import { draftOf, draftSummaryTitle, keptTogether, type LogDraft } from './draft-rules.ts';
import { clearDraft, drafts, keepDraft } from './drafts.ts';
import { DetailsToggle, isOthersTask, LogDetails, Position, WhoseWork } from './log-fields.tsx';
import { logErrors, type LogValues, mergeAiFields, saveLog } from './log-form.ts';

/**
 * What a caller can settle beforehand. hideFileIdentity takes away the WhoseWork fields and also
 * keeps dictation from changing the client or the case.
 */
export type LogSeed = Partial<LogDraft> & {
  firm?: boolean;
  taskId?: string;
  showManual?: boolean;
  hideFileIdentity?: boolean;
};

const logWord = () => lang('Log activity', 'Rekodi shughuli');
const draftsWord = () => lang('Unsaved drafts', 'Rasimu zisizohifadhiwa');
/**
 * Reads the drafts signal, so a component that calls this while rendering follows the store.
 */
const storedDraft = (id: string | undefined) => drafts.value.find(({ draftId }) => draftId === id);

function valuesOf(seed: LogSeed): LogValues {
  // Later spreads win: the fresh id and present time give way to the stored draft, and that to the
  // seed. A seed with nothing but a draftId brings the draft back as stored. A key the seed holds
  // as undefined overrides too, so leave out what is not set.
  const draft = draftOf({
    draftId: randomUuid(),
    whenLocal: dayAndTimeOf(now()),
    ...storedDraft(seed.draftId),
    ...seed,
  });
  return { ...draft, workFor: seed.firm ? 'firm' : 'client', taskId: seed.taskId ?? '', files: [], geo: undefined };
}

function draftMetaLine({ whenLocal, savedAt, clientId, matterId, kind }: LogDraft): string {
  const matter = matters.data?.find((one) => one.matterId === matterId);
  // A draft whose time was emptied shows when it was last kept. A case that is set but not among
  // the loaded matters gets no label, rather than a claim that there is no case.
  return dotted(
    whenLocal.replace('T', ' ') || formatDateTime(savedAt),
    clientId ? clientLabel(clientId) : lang('No customer yet', 'Bado hakuna mteja'),
    matterId ? matter && caseLabel(matter) : lang('No case yet', 'Bado hakuna shauri'),
    activityKinds.label(kind),
  );
}

function DraftList({ onOpen, onDiscard }: Record<'onOpen' | 'onDiscard', (draftId: string) => void>) {
  if (drafts.value.length === 0) {
    return (
      <EmptyState>
        {lang(
          'No drafts yet. Speak or type a log — it is kept here until you save it to a case.',
          'Bado hakuna rasimu. Sema au andika shughuli — inabaki hapa hadi uihifadhi kwenye shauri.',
        )}
      </EmptyState>
    );
  }
  return (
    <>
      <Text block tone="neutral">
        {lang(
          'Saved on this device only. Continue even if no customer or case was picked yet.',
          'Zimehifadhiwa kwenye kifaa hiki tu. Endelea hata kama hujachagua mteja au shauri.',
        )}
      </Text>
      <ItemList label={draftsWord()}>
        {drafts.value.map((draft) => (
          <Item
            key={draft.draftId}
            title={
              <Button variant="link" onClick={() => onOpen(draft.draftId)}>
                {draftSummaryTitle(draft) || lang('Untitled draft', 'Rasimu isiyo na jina')}
              </Button>
            }
            detail={draftMetaLine(draft)}
            trailing={
              <IconButton
                icon={X}
                label={lang('Discard draft', 'Tupa rasimu')}
                onClick={() => onDiscard(draft.draftId)}
              />
            }
          />
        ))}
      </ItemList>
    </>
  );
}

function DraftBanner({ form, onDrafts }: { form: FormState<LogValues>; onDrafts: () => void }) {
  // A draft without work is not stored, so the banner appears only once there is something to come
  // back to.
  if (!storedDraft(form.fields.draftId.value)) return null;
  return (
    <Text block size="small" tone="neutral">
      {lang(
        'Draft saved on this device — open Drafts anytime to continue, even without a customer.',
        'Rasimu imehifadhiwa kwenye kifaa hiki — fungua Rasimu wakati wowote kuendelea, hata bila mteja.',
      )}{' '}
      <Button variant="link" size="small" onClick={onDrafts}>
        {lang('View drafts', 'Tazama rasimu')}
      </Button>
    </Text>
  );
}

function LogDrawer({ seed, close }: { seed: LogSeed; close: () => void }) {
  const tab = useSignal('compose');
  // A resumed draft starts with its details open and a new log with them closed, unless showManual
  // says either way; false counts as an answer.
  const hasDetails = useSignal(seed.showManual ?? Boolean(seed.draftId));
  const hidesIdentity = useSignal(seed.hideFileIdentity);
  const form = useForm<LogValues, unknown>({
    initial: valuesOf(seed),
    validate: logErrors,
    submit: saveLog,
    failure: firmFailure(),
    onSaved(_saved, { draftId }) {
      clearDraft(draftId);
      close();
      toast(lang('Activity logged', 'Shughuli imerekodiwa'));
    },
  });
  const { fields } = form;
  useCloseGuard(() => mayClose(form));
  // draftOf strips the task, files and position before the draft is kept. keepDraft sets the
  // drafts signal but does not read it, so this effect does not set itself off.
  useSignalEffect(() => keepDraft(draftOf(form.values)));
  // Looks at the task again as the form's values change, and unlinks one that isOthersTask
  // rejects.
  useSignalEffect(() => {
    if (isOthersTask(fields.taskId.value, form.values)) form.set({ taskId: '' });
  });

  function reopen(draftId: string) {
    // The draft already in the form is left as it is: a reset would lose its files and position,
    // which the store does not hold.
    if (draftId !== fields.draftId.value) form.reset(valuesOf({ draftId }));
    // A reopened draft may belong to another case than the seed's, or to none, so its client and
    // case must be open to choice.
    hidesIdentity.value = false;
    hasDetails.value = true;
    tab.value = 'compose';
  }

  function discard(draftId: string) {
    // The form gets a new draftId before the old draft is cleared, so the keeping effect cannot
    // write the discarded one back. The seed's other values stay, and a drawer opened for a case
    // remains on it.
    if (draftId === fields.draftId.value) form.reset(valuesOf({ ...seed, draftId: randomUuid() }));
    clearDraft(draftId);
  }

  // The checks lead to the first wrong field, so every field is on show before they run.
  const savesOnceOpen = useRef(false);
  // Runs after the render that opened the details, when their fields exist. The flag is lowered
  // each time, so opening or closing the details by hand submits nothing.
  useEffect(() => {
    if (savesOnceOpen.current) void form.submit();
    savesOnceOpen.current = false;
  }, [hasDetails.value]);

  // With the details closed, the first press only raises the flag and opens them; the effect above
  // then submits, with no second press needed.
  function submit() {
    if (hasDetails.value) return form.submit();
    savesOnceOpen.current = true;
    hasDetails.value = true;
  }

  const isComposing = tab.value === 'compose';
  const footer = (
    <>
      <CancelButton>{WORDS.close()}</CancelButton>
      {isComposing ? (
        <SubmitButton of={form} />
      ) : (
        <Button onClick={() => void (tab.value = 'compose')}>{logWord()}</Button>
      )}
    </>
  );
  return (
    <Drawer
      id="attFieldDrawer"
      size="large"
      title={isComposing ? logWord() : draftsWord()}
      footer={footer}
      onSubmit={submit}
    >
      <Tabs
        label={lang('Activity log', 'Kumbukumbu za shughuli')}
        value={tab.value}
        onChange={(next) => (tab.value = next)}
        options={[
          { value: 'compose', label: lang('Log', 'Rekodi') },
          { value: 'drafts', label: lang('Drafts', 'Rasimu'), count: drafts.value.length },
        ]}
      />
      {isComposing ? (
        <FormContext.Provider value={form}>
          <Stack>
            {!hidesIdentity.value && <WhoseWork form={form} />}
            <DateTimeField
              field={fields.whenLocal}
              label={lang('When', 'Lini')}
              required={lang('Pick the action date before saving.', 'Chagua tarehe kabla ya kuhifadhi.')}
            />
            <Dictation
              formKind="activity"
              matterId={fields.matterId.value}
              draftId={fields.draftId}
              note={fields.dictationNote}
              current={() => dictated(form.values)}
              onFields={(filled) => {
                // With the identity hidden, client and case are taken out of the fill, so a name
                // in the sentence cannot move the log elsewhere.
                const said = mergeAiFields(
                  hidesIdentity.value ? { ...filled, matterId: undefined, clientId: undefined } : filled,
                );
                // The correction is spread last so that it wins. If the held case belongs to
                // client A and the fill names only client B, matterId becomes empty.
                form.set({ ...said, ...keptTogether(said, form.values, matters.data) });
                // Brings the filled fields into view, as the person is asked to check them before
                // saving.
                hasDetails.value = true;
              }}
            />
            <DetailsToggle isOpen={hasDetails} />
            {hasDetails.value && <LogDetails form={form} />}
            <Position form={form} />
            <AttachmentsField field={fields.files} />
            <DraftBanner form={form} onDrafts={() => void (tab.value = 'drafts')} />
            <FormMessage form={form} />
          </Stack>
        </FormContext.Provider>
      ) : (
        <DraftList onOpen={reopen} onDiscard={discard} />
      )}
    </Drawer>
  );
}

/**
 * Gives Dictation the form's values under the names a fill uses. Minutes are text in the form and
 * go out as a number: "45" gives 45, while blank or unreadable text gives 0, which a follow-up
 * question leaves out as unanswered.
 */
function dictated(values: LogValues) {
  const { kind, purpose, findings, actionsTaken, nextSteps, location, institution } = values;
  const { clientId, matterId, billable, minutes } = values;
  const texts = { kind, purpose, findings, actionsTaken, nextSteps, location, institution, clientId, matterId };
  return { ...texts, billable, durationMinutes: Number(minutes) || 0 };
}

/** Whatever is typed is kept on this device as a draft until it is saved. */
export function openFieldLog(seed: LogSeed = {}) {
  return openDialog((close) => <LogDrawer seed={seed} close={close} />);
}
