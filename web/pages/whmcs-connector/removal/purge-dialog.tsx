/*
 * Runs chosen removal steps against one WHMCS client or several, and shows a log of the progress.
 * PurgeDialog holds the shared part: the steps, the typed confirmation, the run and its log.
 * ClientPurge gives it a single target along with the plan fetched for it, while DormantPurge
 * gives it the clients picked from the loaded roster. After a run, PurgeDialog reports the result
 * and awaits onRun, so that whoever supplied the targets can refresh or close before the steps are
 * unlocked.
 */
import { useSignal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { useEffect, useRef, useState } from 'preact/hooks';
import type { HostingClientState } from '#contract/hosting/records.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { writeInBulk } from '#core/requests/changes.ts';
import { useResource } from '#core/requests/resource.ts';
import { statusLook } from '#features/hosting-billing/terms.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { Text } from '#ui/display/text.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { CheckboxGroupField } from '#ui/form/choice-field.tsx';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { type CloseDialog, openDialog, useCloseGuard } from '#ui/overlay/open-dialog.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { clientSearchText, roster } from '../clients/roster.ts';
import { tell, warn } from '../frame/act.ts';
import { serviceName, totalsByCurrency } from '../frame/rules.ts';
import { planSummary, type PurgePlan } from './purge-plan.ts';
import { createPurge, fetchPurgePlan, type PurgeStep, purgeSteps, removesAnything, type Target } from './purge-run.ts';

/**
 * Keyed by the state of a log line, as is TONES below; a new state needs an entry in both.
 */
const MARKS = { run: '·', ok: '✓', left: '–', fail: '✕' };
const TONES = { run: 'neutral', ok: 'success', left: 'warning', fail: 'danger' } as const;
/**
 * Choices for the days-overdue filter. The filter's starting value of 90 has to stay among them.
 */
const AGES = [30, 60, 90, 180, 365];

interface PurgeProps {
  title: string;
  description?: string;
  /**
   * Empty means there is nothing to run on, which disables the run button.
   */
  targets: Target[];
  initialSteps: PurgeStep[];
  /**
   * Called after each completed run, also when some clients stopped. isClientGone is true only if
   * no target stopped and the 'client' step was ticked.
   */
  onRun: (outcome: { isClientGone: boolean }) => unknown;
  children: ComponentChildren;
}

function PurgeDialog({ targets, initialSteps, onRun, children, ...look }: PurgeProps) {
  // createPurge is passed as the initialiser, so it runs once per opened dialog. log and purge
  // belong together and survive re-renders, and another dialog starts with its own log.
  const [{ log, purge }] = useState(createPurge);
  const steps = useSignal(initialSteps);
  const confirmation = useSignal('');
  const isRunning = useSignal(false);
  // An empty log has no last child, and the optional chain then skips the scrolling.
  const logBox = useRef<HTMLDivElement>(null);
  // It stands below a list that may be long.
  useEffect(() => logBox.current?.lastElementChild?.scrollIntoView({ block: 'nearest' }), [log.value]);
  const prompt = lang('Type PURGE to confirm', 'Andika PURGE kuthibitisha');
  // Returning false keeps the dialog open. That lasts through onRun too, because isRunning is
  // cleared only after it.
  useCloseGuard(() => {
    if (isRunning.value)
      warn(
        lang(
          'The purge is still running — let it finish or stop it from WHMCS.',
          'Uondoaji unaendelea — subiri uishe.',
        ),
      );
    return !isRunning.value;
  });

  async function run() {
    // Checked before any state changes, so a wrong word leaves the previous log and the ticks as
    // they were. ' purge ' is accepted.
    if (confirmation.value.trim().toUpperCase() !== 'PURGE') return warn(prompt);
    // Read once, so the same steps apply to every target and to the isClientGone test at the end.
    const ticked = steps.value;
    isRunning.value = true;
    log.value = [];
    // Each re-read counts against the limit of requests, which would stop the purge halfway.
    const stopped = await writeInBulk(async () => {
      // Counts the targets that did not finish. Targets are awaited one after another, and a
      // stopped one doesn't end the loop: with three targets and the second returning false, the
      // third still runs, count is 1, and the user is warned about 1 client.
      let count = 0;
      for (const target of targets) if (!(await purge(target, ticked))) count += 1;
      return count;
    });
    if (stopped)
      warn(
        lang(
          `The purge stopped for ${counted(stopped, 'client')}. See the log.`,
          `Uondoaji umekwama kwa wateja ${stopped}. Angalia kumbukumbu.`,
        ),
      );
    else tell(lang('Purge finished.', 'Uondoaji umekamilika.'));
    // Awaited so the step boxes stay locked until the opener has dealt with the new state.
    await onRun({ isClientGone: !stopped && ticked.includes('client') });
    // The typed word is cleared along with this, so a second run has to be confirmed again.
    isRunning.value = false;
    confirmation.value = '';
  }

  // Once the log has a line, work has begun and 'Cancel' would mislead, so the button reads as
  // close. Running needs at least one target and a set of steps that removes something.
  const footer = (
    <>
      <CancelButton>{log.value.length > 0 ? WORDS.close() : WORDS.cancel()}</CancelButton>
      <Button variant="danger" disabled={targets.length === 0 || !removesAnything(steps.value)} onClick={run}>
        {lang('Run purge', 'Anza kuondoa')}
      </Button>
    </>
  );
  return (
    <Dialog {...look} size="large" footer={footer}>
      <Stack>
        {children}
        <CheckboxGroupField
          field={steps}
          label={lang('Steps', 'Hatua')}
          layout="column"
          options={purgeSteps.options()}
          disabled={isRunning.value}
        />
        <TextField field={confirmation} label={prompt} />
        <div id="purgeLog" role="log" ref={logBox}>
          {log.value.map(({ text, state }) => (
            <Text key={text} block tone={TONES[state]}>
              {MARKS[state]} {text}
            </Text>
          ))}
        </div>
      </Stack>
    </Dialog>
  );
}

/**
 * Groups without entries turn into false instead of a fact. If users is missing, the optional
 * chain skips both map and join, and the 'Cannot be listed' text takes over.
 */
function Plan({ services, orders, orphans, users }: PurgePlan) {
  return (
    <Facts
      layout="rows"
      facts={[
        services.length > 0 && {
          label: lang('Live services', 'Huduma hai'),
          value: services.map((service) => dotted(serviceName(service), service.domain)).join(', '),
        },
        ...orders.map(({ number, items }) => ({
          label: `${lang('Order', 'Oda')} #${number}`,
          value: items.join(', '),
        })),
        orphans.length > 0 && { label: lang('Without an order', 'Bila oda'), value: orphans.join(', ') },
        {
          label: lang('Logins', 'Akaunti'),
          value:
            users?.map(({ email, userId }) => email ?? `#${userId}`).join(', ') ??
            lang('Cannot be listed', 'Haziorodheshwi'),
        },
      ]}
    />
  );
}

function ClientPurge({ clientId, label, close }: Target & { close: CloseDialog<boolean> }) {
  const plan = useResource(() => fetchPurgePlan(clientId));

  // With the client gone there is no plan left to show, so the dialog closes with true. Otherwise
  // the plan is read again to show what remains. The roster refresh is not waited for in either
  // case.
  function showRest({ isClientGone }: { isClientGone: boolean }) {
    void roster.refresh();
    return isClientGone ? close(true) : plan.reload();
  }

  // Until the plan has been read, targets is empty and the purge can't be started. The plan on
  // screen is the same one handed to the run. All steps start ticked, in a copy, so the dialog's
  // signal doesn't hold the shared purgeSteps.values array.
  return (
    <PurgeDialog
      title={`${lang('Purge client', 'Ondoa mteja')} — ${label}`}
      description={plan.data && planSummary(clientId, plan.data)}
      targets={plan.data ? [{ clientId, label, plan: plan.data }] : []}
      initialSteps={[...purgeSteps.values]}
      onRun={showRest}
    >
      <Loaded
        resource={plan}
        failed={lang(`Could not read client #${clientId}`, `Imeshindwa kusoma mteja #${clientId}`)}
      >
        {(loaded) => <Plan {...loaded} />}
      </Loaded>
    </PurgeDialog>
  );
}

export const openPurgeClientModal = (clientId: string, label: string) =>
  openDialog<boolean>((close) => <ClientPurge clientId={clientId} label={label} close={close} />);

/**
 * Selection and targets hold ids as strings, and includes compares strictly: a numeric 5 would not
 * match '5'.
 */
const idOf = (client: HostingClientState) => String(client.whmcsClientId);

/**
 * The empty list is tested first, since 'none selected' would be true there as well but less
 * helpful.
 */
function countLine(ticked: HostingClientState[], shown: number): string {
  if (shown === 0)
    return lang('No client in the loaded roster is overdue by that long.', 'Hakuna mteja aliyechelewa kwa muda huo.');
  if (ticked.length === 0)
    return lang(
      `${counted(shown, 'dormant account')} shown · none selected`,
      `Akaunti ${shown} · hakuna iliyochaguliwa`,
    );
  // Totalled per currency, because the ticked clients need not share one and their debts can't
  // simply be added up.
  const total = totalsByCurrency(ticked, (client) => client.outstanding);
  return lang(
    `${ticked.length} of ${shown} selected · ${total} outstanding across them`,
    `${ticked.length} kati ya ${shown} · deni lao ni ${total}`,
  );
}

function DormantPurge() {
  const age = useSignal(90);
  const search = useSignal('');
  // Ids stay here when a filter hides their clients; what counts for the run is ticked below.
  const selected = useSignal<string[]>([]);
  // A client without maxDaysOverdue counts as 0 days and fails even the lowest choice of 30. An
  // empty search matches everyone. The search term is lower-cased, so clientSearchText has to
  // supply lower-case text for a match.
  const shown = (roster.data?.clients ?? []).filter(
    (client) =>
      (client.maxDaysOverdue ?? 0) >= age.value && clientSearchText(client).includes(search.value.trim().toLowerCase()),
  );
  // Only clients that are both selected and shown are purged. With 1, 2 and 3 selected, raising
  // the age so that 2 drops out leaves 1 and 3 as targets; lowering it again brings 2 back still
  // ticked.
  const ticked = shown.filter((client) => selected.value.includes(idOf(client)));
  // The length test stops an empty list, where 0 equals 0, from counting as fully ticked.
  const isAllTicked = shown.length > 0 && ticked.length === shown.length;

  // Changes only the ids on screen and keeps hidden selections. With 4 and 5 shown and 4 and 9
  // selected, the first press gives 9, 4, 5 and the next leaves 9. Taking the shown ids out first
  // also prevents duplicates.
  function togglePurgeSelectAll() {
    const shownIds = shown.map(idOf);
    const others = selected.value.filter((id) => !shownIds.includes(id));
    selected.value = isAllTicked ? others : [...others, ...shownIds];
  }

  // These targets carry the age they were picked under, where ClientPurge passes a plan. Only
  // 'terminate' and 'orders' start ticked, so the 'client' step must be chosen deliberately.
  return (
    <PurgeDialog
      title={lang('Purge dormant accounts', 'Ondoa akaunti zilizolala')}
      description={lang(
        'Pick clients, then choose what happens to each. Nothing runs until you confirm.',
        'Chagua wateja na hatua. Hakuna kinachofanyika hadi uthibitishe.',
      )}
      targets={ticked.map((client) => ({ clientId: idOf(client), label: client.name, minDaysOverdue: age.value }))}
      initialSteps={['terminate', 'orders']}
      onRun={roster.refresh}
    >
      <FormGrid>
        <SelectField field={age} label={lang('Days overdue, at least', 'Siku za kuchelewa, angalau')} options={AGES} />
        <TextField field={search} label={WORDS.search()} />
      </FormGrid>
      <CheckboxGroupField
        field={selected}
        aria-label={lang('Clients', 'Wateja')}
        layout="column"
        options={shown.map((client) => ({
          value: idOf(client),
          label: client.name,
          sub: dotted(
            `#${idOf(client)}`,
            client.email,
            statusLook(client.status).label,
            formatMoney(client.outstanding ?? 0, client.currencyCode),
            lang(`${client.maxDaysOverdue}d overdue`, `siku ${client.maxDaysOverdue}`),
          ),
        }))}
      />
      <Row justify="between">
        {countLine(ticked, shown.length)}
        <Button size="small" onClick={togglePurgeSelectAll}>
          {isAllTicked ? lang('Clear selection', 'Ondoa chaguo') : lang('Select all shown', 'Chagua wote')}
        </Button>
      </Row>
    </PurgeDialog>
  );
}

/**
 * The picker works on the roster already in memory. If that is missing or empty, this warns and
 * starts loading it, but doesn't open the dialog afterwards; the user has to ask again.
 */
export function openPurgeDormantModal(): void {
  if (roster.data?.clients.length) return void openDialog(() => <DormantPurge />);
  warn(
    lang(
      'Load the client roster first — the picker filters the list you already have.',
      'Pakia orodha ya wateja kwanza.',
    ),
  );
  void roster.load();
}
