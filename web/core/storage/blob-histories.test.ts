/*
 * Plays random but repeatable histories of devices against a server held in memory, and checks
 * that the sync loses no record, revives none and leaves every tab alike. The tabs of a device
 * share one stored copy, while devices meet only at the server, over a line that drops requests
 * and replies. Alongside, the test keeps its own books on what was changed, purged and seen, and
 * compares them with the server's copy once there was time for everything to arrive.
 */
import { expect, test, vi } from 'vitest';
import { isSame } from '#contract/same-value.ts';
import { NO_REPLY, type Result, succeed } from '../requests/request.ts';
import { openFakePage } from '../session/testing/fake-page.ts';
import { pause } from '../time/pause.ts';
import { type BlobSync, VexlaBlobSync } from './blob-sync.ts';
import type { TenantBlob } from './tenant-blob.ts';

interface Plot {
  id: string;
  deleted?: boolean;
  /** Numbers the change that made the record what it is. */
  state: number;
  /**
   * Each device writes only the member with its own name, so edits by two devices never meet in
   * one field and both have to survive, unlike `state` and `deleted`, which can clash.
   */
  [edited: `by-${string}`]: number;
}

interface Farm {
  plots: Plot[];
  events: { id: string }[];
  pushes?: unknown;
}

interface Tab {
  farm: Farm;
  sync: BlobSync<Farm>;
}

interface Device {
  name: string;
  isOnline: boolean;
  /**
   * What a new tab starts from, and what the tabs of the device pass changes through.
   */
  stored: Farm;
  tabs: Tab[];
}

/**
 * The odds follow from how often an action is listed: 'wait' is 3 of 12, so about a quarter of the
 * steps let time pass and changes pile up between them.
 */
const ACTIONS = ['add', 'edit', 'edit', 'trash', 'restore', 'purge', 'wire', 'reload', 'tab', 'wait', 'wait', 'wait'];

/** The same for the same seed, so that a history that fails can be played again. */
function dice(seed: number) {
  let state = seed;
  // The product stays below 2 ** 53 and is therefore exact. Seed 0 would stay 0 for good, so seeds
  // start at 1, whose first draw is 48271 / 2147483647, about 0.00002. A draw is never 1, which
  // keeps the index in `pick` within the list.
  const next = () => (state = (state * 48_271) % 2_147_483_647) / 2_147_483_647;
  return {
    chance: (share: number) => next() < share,
    // An empty list gives undefined, but uses up a draw all the same.
    pick: <Entry>(entries: readonly Entry[]) => entries[Math.floor(next() * entries.length)],
  };
}

const copy = <Value>(value: Value): Value => JSON.parse(JSON.stringify(value));
const recordsOf = ({ plots, events }: Farm) =>
  Object.fromEntries([...plots, ...events].map((record) => [record.id, record]));

/** What went wrong while several devices worked on one farm, over a line that loses every tenth request or reply. */
async function playHistory(seed: number, names: string[], mostTabs: number) {
  openFakePage();
  vi.setSystemTime('2026-01-01T06:00:00Z');
  const { chance, pick } = dice(seed);
  let server: TenantBlob<Farm> & { data: Farm } = {
    data: { plots: [], events: [] },
    updatedAt: '2026-01-01T00:00:00Z',
  };
  // One counter for all devices, so a number stands for a single change in the whole history.
  let states = 0;
  // The number of the last change to each plot, by whichever device and whether or not it has
  // arrived.
  const latest = new Map<string, number>();
  const edits = new Map<string, { plotId: string; field: `by-${string}`; state: number }>();
  // Plots that were in a write the server accepted, even if they have left it since.
  const reached = new Set<string>();
  // Purged by anybody, also by a tab that had missed a change. Such a plot may end either way, so
  // the checks for lost plots and edits pass over it.
  const purged = new Set<string>();
  /** Deleted for good by somebody who had seen every change. */
  const gone = new Set<string>();
  // Plots that were changed in a tab that had not yet heard of the latest change. They may rightly
  // come back after a purge.
  const changedUnseen = new Set<string>();
  // Being absent is not enough, since a plot that never arrived is absent too.
  const isPurgedThere = (id: string) => reached.has(id) && !server.data.plots.some((plot) => plot.id === id);

  function tellOtherTabs(device: Device, tab: Tab) {
    if (isSame(device.stored, tab.farm)) return;
    device.stored = copy(tab.farm);
    // Each tab joins the copy with its own changes. Taking it over as it is would wipe out an edit
    // that the tab has not pushed yet.
    for (const other of device.tabs) if (other !== tab) other.farm = other.sync.joined(copy(device.stored));
  }

  function openTab(device: Device) {
    async function overTheLine<Data>(answer: () => Result<Data>): Promise<Result<Data>> {
      if (!device.isOnline || chance(0.1)) return NO_REPLY;
      await pause(pick([20, 200, 900]) ?? 0);
      const result = answer();
      await pause(pick([20, 200]) ?? 0);
      // Here the answer has already been worked out, so a write whose reply is lost stands on the
      // server although the sender hears of a failure. The sync has to cope with meeting its own
      // change there later.
      return chance(0.1) ? NO_REPLY : result;
    }
    // Object.assign returns this same object as the tab, so a farm set on either shows on both.
    // The sync may load the local data while it is being created, when `tab` cannot be used yet.
    const shown = { farm: copy(device.stored) };
    const tab: Tab = Object.assign(shown, {
      sync: VexlaBlobSync<Farm>(
        device.name,
        {
          loadLocal: () => shown.farm,
          applyRemote(farm) {
            shown.farm = farm;
            tellOtherTabs(device, tab);
          },
        },
        {
          read: () => overTheLine(() => succeed(copy(server))),
          write: (data, { headers = {} }) =>
            overTheLine(() => {
              // A write that was built on an older copy is turned away, which makes the sync read
              // again and put its changes on the newer one.
              if (headers['X-Record-Version'] !== server.updatedAt) {
                return { ok: false, status: 409, data: { error: 'outdated' } };
              }
              // At least a millisecond past the last version, so two writes at the same instant
              // still get different ones.
              const updatedAt = new Date(Math.max(Date.now(), Date.parse(server.updatedAt) + 1)).toISOString();
              server = { data: copy(data), updatedAt };
              for (const { id } of data.plots) reached.add(id);
              return succeed({ updatedAt });
            }),
        },
      ),
    });
    device.tabs.push(tab);
  }

  function change(device: Device, tab: Tab, edit: (farm: Farm) => Farm) {
    tab.sync.prepare();
    tab.farm = edit(tab.farm);
    // Three changes in ten stop here, neither pushed nor stored. The sync goes on waiting for the
    // push, which a later change, a reload or the end of the history brings.
    if (chance(0.3)) return;
    tab.sync.push();
    tellOtherTabs(device, tab);
  }

  function changePlot(device: Device, tab: Tab, plot: Plot, fields: Partial<Plot>) {
    if (plot.state !== latest.get(plot.id)) changedUnseen.add(plot.id);
    // A change takes back the expectation that the plot is gone. Once the purge has reached the
    // server, though, only a restore does so, and a mere edit must not revive the plot.
    if (!isPurgedThere(plot.id) || fields.deleted === false) gone.delete(plot.id);
    latest.set(plot.id, ++states);
    const changed = { ...plot, ...fields, state: states };
    change(device, tab, (farm) => ({
      ...farm,
      plots: farm.plots.map((other) => (other.id === plot.id ? changed : other)),
    }));
  }

  const devices = names.map((name): Device => ({ name, isOnline: true, stored: copy(server.data), tabs: [] }));
  for (const device of devices) openTab(device);

  for (let step = 0; step < 60; step++) {
    const device = pick(devices);
    const tab = device && pick(device.tabs);
    if (!device || !tab) break;
    const plot = pick(tab.farm.plots);
    const action = pick(ACTIONS);
    if (action === 'add') {
      const id = `plot-${++states}`;
      latest.set(id, states);
      const added = { id, state: states };
      change(device, tab, ({ plots, events }) => ({
        plots: [...plots, added],
        events: [...events, { id: `event-${id}` }],
      }));
    }
    if (action === 'edit' && plot && !plot.deleted) {
      const field = `by-${device.name}` as const;
      // changePlot raises the counter next, so the field and the record get the same number: with
      // the counter at 7 both become 8, and 8 is what `edits` notes afterwards.
      changePlot(device, tab, plot, { [field]: states + 1 });
      edits.set(plot.id + field, { plotId: plot.id, field, state: states });
    }
    if (action === 'trash' && plot && !plot.deleted) changePlot(device, tab, plot, { deleted: true });
    if (action === 'restore' && plot?.deleted) changePlot(device, tab, plot, { deleted: false });
    if (action === 'purge' && plot?.deleted) {
      purged.add(plot.id);
      // Only a purge in full knowledge has to last. One by a tab that is behind may give way to
      // the change it had missed.
      if (plot.state === latest.get(plot.id)) gone.add(plot.id);
      change(device, tab, (farm) => ({ ...farm, plots: farm.plots.filter(({ id }) => id !== plot.id) }));
    }
    if (action === 'wire') device.isOnline = !device.isOnline;
    if (action === 'tab' && device.tabs.length < mostTabs) openTab(device);
    if (action === 'reload') {
      // The new tab starts from the stored copy, so what this one held back has to be pushed and
      // stored before it goes.
      tab.sync.push();
      tellOtherTabs(device, tab);
      tab.sync.destroy();
      device.tabs = device.tabs.filter((other) => other !== tab);
      openTab(device);
    }
    // 100 ms ends before a push leaves, 400 ms just after its delay of 350, and 90 s outlasts the
    // minute between two polls.
    if (action === 'wait') await vi.advanceTimersByTimeAsync(pick([100, 400, 2000, 90_000]) ?? 0);
  }

  const tabs = devices.flatMap((device) => device.tabs);
  for (const device of devices) device.isOnline = true;
  for (const { sync } of tabs) sync.push();
  // Until everybody has heard of everything, in spite of the line.
  await vi.advanceTimersByTimeAsync(20 * 60_000);
  // Ends the polling, so that these tabs do not go on asking during the next history.
  for (const { sync } of tabs) sync.destroy();

  const stored = recordsOf(server.data);
  const plotOf = (id: string) => server.data.plots.find((plot) => plot.id === id);
  // Events are never purged, so each one must be there, even that of a purged plot. Edits are
  // compared only with one tab per device, because several tabs write the same field and may
  // replace each other's numbers.
  return {
    lost: [...latest.keys()].filter((id) => !purged.has(id) && !stored[id]),
    lostEvents: [...latest.keys()].filter((id) => !stored[`event-${id}`]),
    lostEdits: [...edits.values()].filter(
      ({ plotId, field, state }) => mostTabs === 1 && !purged.has(plotId) && plotOf(plotId)?.[field] !== state,
    ),
    cameBack: [...gone.difference(changedUnseen)].filter((id) => stored[id]),
    tabsThatDiffer: tabs.filter(({ farm }) => !isSame(recordsOf(farm), stored)).length,
  };
}

const NOTHING = { lost: [], lostEvents: [], lostEdits: [], cameBack: [], tabsThatDiffer: 0 };

test.each([
  ['two devices with three tabs each', ['phone', 'office'], 3],
  ['three devices', ['phone', 'office', 'shop'], 1],
])('%s lose nothing, bring nothing back, and end alike', async (_, names, mostTabs) => {
  for (let seed = 1; seed <= 100; seed++) {
    // The seed stands on both sides so that a failure prints which history to play again.
    expect({ seed, ...(await playHistory(seed, names, mostTabs)) }).toEqual({ seed, ...NOTHING });
  }
});
