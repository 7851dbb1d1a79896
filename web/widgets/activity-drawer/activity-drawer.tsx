/*
 * Keeps one drawer for the whole page and draws it from a single module signal, `shown`. Opening
 * writes the signal first and mounts a dialog only if none is up; later writes redraw the one that
 * is there. A load passes through three states of that signal: waiting, then either rows or a
 * failure with a retry. `AdDrawer` is also put on the global object, so code can reach it without
 * an import.
 */
import { signal } from '@preact/signals';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import type { Failure, Result } from '#core/requests/request.ts';
import { Button } from '#ui/actions/button.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { LoadFailure } from '#ui/feedback/loaded.tsx';
import { Drawer } from '#ui/overlay/dialog.tsx';
import { mountDialog, type DialogHandle } from '#ui/overlay/open-dialog.tsx';
import { Row } from '#ui/screen/layout.tsx';
import type { Tone } from '#ui/theme/tone.ts';
import { ActivityEntry, type ActivityRow } from './activity-entry.tsx';
import './activity-drawer.css';

interface ActivityAction {
  label?: string;
  icon?: string;
  primary?: boolean;
  onClick?: () => unknown;
  keepOpen?: boolean;
}

interface ActivityHero {
  icon?: string;
  name: string;
  sub?: string;
  /** `active` or `done`. */
  status?: string;
  statusLabel?: string;
}

export interface ActivityContent {
  rows?: readonly ActivityRow[];
  stats?: readonly { label: string; value?: string | number | null; tone?: 'good' | 'warn' | 'bad' }[];
  actions?: readonly ActivityAction[];
  hero?: ActivityHero;
  sectionTitle?: string;
}

interface ActivityOptions extends ActivityContent {
  title?: string;
  subtitle?: string;
  eyebrow?: string;
  emptyTitle?: string;
  emptyText?: string;
  loading?: boolean;
}

/**
 * Serves both the tones of stats and the statuses of the hero. A key that is not listed, such as
 * an empty one, gives no tone.
 */
const TONES: Record<string, Tone> = {
  good: 'success',
  warn: 'warning',
  bad: 'danger',
  active: 'info',
  done: 'success',
};

/**
 * Replaced whole, never changed in place: `openWithLoader` compares the object itself to learn
 * whether its own content is still the one shown.
 */
const shown = signal<ActivityOptions & { failed?: { failure: Failure; retry: () => unknown } }>({});
/**
 * Set only while a drawer is up; `open` relies on this to decide whether to mount.
 */
let drawer: DialogHandle<void> | undefined;

function Hero({ icon = '📋', name, sub, status = '', statusLabel }: ActivityHero) {
  return (
    <div class="ad-hero">
      <span class="ad-hero-avatar" aria-hidden="true">
        {icon}
      </span>
      <div class="ad-row-main">
        <div class="ad-row-name">{name}</div>
        {sub && <div class="ad-row-meta">{sub}</div>}
      </div>
      {statusLabel && <Badge tone={TONES[status]}>{statusLabel}</Badge>}
    </div>
  );
}

/**
 * Closes before the click runs, so an action that opens the drawer again is not shut by its own
 * click. An action without `onClick` leaves the drawer open.
 */
function run({ onClick, keepOpen }: ActivityAction) {
  if (onClick && !keepOpen) close();
  return onClick?.();
}

function Entries() {
  const { rows = [], loading, failed, emptyTitle, emptyText, sectionTitle } = shown.value;
  // A failure is looked at before `loading`, because the caller's options are spread into the
  // failed state and may still carry `loading: true`.
  if (failed) return <LoadFailure failure={failed.failure} onRetry={failed.retry} />;
  if (loading)
    return (
      <p class="muted" role="status">
        {lang('Loading activity…', 'Inapakia shughuli…')}
      </p>
    );
  if (rows.length === 0) {
    return (
      <EmptyState title={emptyTitle}>
        {emptyText ?? lang('No activity recorded yet.', 'Bado hakuna shughuli iliyorekodiwa.')}
      </EmptyState>
    );
  }
  return (
    <section>
      <h3>{sectionTitle ?? lang('Activity', 'Shughuli')}</h3>
      <ul class="plain-list">
        {rows.map((row) => (
          <ActivityEntry {...row} />
        ))}
      </ul>
    </section>
  );
}

function ActivityDrawer() {
  const { title, subtitle, eyebrow, hero, stats = [], actions = [] } = shown.value;
  return (
    <Drawer class="ad-drawer" title={title ?? lang('Activity', 'Shughuli')} description={dotted(eyebrow, subtitle)}>
      {hero && <Hero {...hero} />}
      {stats.length > 0 && (
        <Facts facts={stats.map(({ tone = '', ...stat }) => ({ value: undefined, ...stat, tone: TONES[tone] }))} />
      )}
      {actions.length > 0 && (
        <Row>
          {actions.map((action) => (
            <Button variant={action.primary ? 'primary' : 'secondary'} onClick={() => run(action)}>
              {action.icon && <span aria-hidden="true">{action.icon}</span>}
              {action.label ?? lang('Action', 'Kitendo')}
            </Button>
          ))}
        </Row>
      )}
      <Entries />
    </Drawer>
  );
}

function close() {
  drawer?.close();
  drawer = undefined;
}

function open(options: ActivityOptions) {
  shown.value = options;
  if (drawer) return;
  const opened = mountDialog(() => <ActivityDrawer />);
  drawer = opened;
  // A drawer dismissed by the user must be forgotten too, or the next `open` would mount nothing.
  // The comparison keeps the late outcome of an old drawer from closing a newer one.
  void opened.outcome.then(() => drawer === opened && close());
}

/**
 * Lays the new content over what is shown, so a title or hero that `extra` leaves out stays.
 * `rows` comes after `extra` and wins over its rows; left out, it empties the list. It does not
 * mount a drawer.
 */
function setRows(rows: ActivityContent['rows'] = [], extra: ActivityContent = {}) {
  shown.value = { ...shown.value, ...extra, rows, loading: false, failed: undefined };
}

/** With `load`, the drawer fetches its own content: it shows a failure, and drops a reply that comes too late. */
async function openWithLoader(options: ActivityOptions, load?: () => Promise<Result<ActivityContent>>) {
  const waiting = { ...options, loading: true };
  open(waiting);
  // Without `load` there is no result, and the drawer stays on its loading line until `setRows` is
  // called.
  const result = await load?.();
  // Any `open` or `setRows` during the wait has put another object in `shown`, so this reply is
  // dropped.
  if (!result || shown.value !== waiting) return;
  if (result.ok) setRows(result.data.rows, result.data);
  else shown.value = { ...options, failed: { failure: result, retry: () => openWithLoader(options, load) } };
}

/** The history of one thing in a side drawer. There is one: opening it again replaces what it shows. */
export const AdDrawer = { open, openWithLoader, setRows };

Object.assign(globalThis, { AdDrawer });
