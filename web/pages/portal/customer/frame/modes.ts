/*
 * Decides which sections of the portal a customer is offered, which one opens first, and how a
 * section is entered. The access resource works out the offered modes and sets openMode; enterMode
 * then loads the chosen view's code and passes it the hand-over token. Both report trouble as a
 * Result, so the screens can show it without catching errors.
 */
import { signal } from '@preact/signals';
import { Factory, HardHat, IdCard, type LucideIcon, ReceiptText, Scale, Truck, Wallet } from 'lucide-preact';
import type { ComponentType } from 'preact';
import { type Capabilities, MODE_KEYS, type ModeKey } from '#contract/customer-portal/session-requests.ts';
import { lang } from '#core/language.ts';
import { fail, type Result, succeed } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { word } from '#ui/common-words.ts';
import { portal } from '../session/visit.ts';

interface Panel {
  /**
   * The shape a view module must export. Each load function below resolves to one.
   */
  View: ComponentType;
  /** Turns the hand-over's token into whatever the panel's requests need, before it is drawn. */
  start?: (token: string | undefined) => Promise<Result> | Result;
}

/**
 * The Record type demands an entry for every ModeKey, so a new key does not compile until it is
 * added here. The dynamic imports fetch a view's code only when load is called.
 */
export const MODES: Record<ModeKey, { label: () => string; icon: LucideIcon; load: () => Promise<Panel> }> = {
  accounting: {
    label: word('Invoices', 'Ankara'),
    icon: ReceiptText,
    load: () => import('../invoices/accounting-view.tsx'),
  },
  attorneys: { label: word('My cases', 'Mashauri yangu'), icon: Scale, load: () => import('../cases/cases-view.tsx') },
  projects: {
    label: word('My Projects', 'Miradi Yangu'),
    icon: HardHat,
    load: () => import('../projects/projects-view.tsx'),
  },
  microfinance: { label: word('My Loans', 'Mikopo Yangu'), icon: Wallet, load: () => import('../loans-view.tsx') },
  manufacturing: {
    label: word('Manufacturing', 'Uzalishaji'),
    icon: Factory,
    load: () => import('../manufacturing-view.tsx'),
  },
  tarvolt: { label: word('Transport', 'Usafirishaji'), icon: Truck, load: () => import('../fleet-view.tsx') },
  employee: {
    label: word('My job', 'Ajira yangu'),
    icon: IdCard,
    load: () => import('../employment/employee-view.tsx'),
  },
};

export const openMode = signal<ModeKey>('accounting');

/** Without capabilities, a mode is offered when its own list has something. */
async function modesWithRecords(): Promise<string[]> {
  // A failed request only leaves its own mode out. Accounting is listed whatever the answers are.
  const [projects, cases] = await Promise.all([
    portal.rows('GET /portals/customer/projects', 'projects?'),
    portal.rows('GET /portals/customer/matters', 'matters?'),
  ]);
  return [
    'accounting',
    ...(projects.ok && projects.data.length > 0 ? ['projects'] : []),
    ...(cases.ok && cases.data.length > 0 ? ['attorneys'] : []),
  ];
}

/** Never fails: the accounting view stands by itself. */
export const access = createResource(async () => {
  // A failed reply counts as no capabilities, which leads to the record check below. An empty
  // modes list does not, because ?? reacts only to null or undefined.
  const reply = await portal.call('GET /portals/customer/capabilities');
  const capabilities: Capabilities = reply.ok ? reply.data : {};
  const named = capabilities.modes?.map(({ key }) => key) ?? (await modesWithRecords());
  // Names this portal does not know are dropped: "projects" and "other" leave just "projects".
  const offered = named.flatMap((name) => MODE_KEYS.find((key) => key === name) ?? []);
  // Read now: a sign-in link's own keys have left the address.
  const wishes = [
    new URLSearchParams(location.search).get('mode'),
    capabilities.preferredMode,
    'accounting',
    offered[0],
  ];
  // The first wish that is also offered wins. If the address asks for tarvolt but only accounting
  // and projects are offered, a preferred mode of projects opens. It is set before the resource
  // succeeds, so the first drawing already has the right mode.
  openMode.value = wishes.map((wish) => offered.find((key) => key === wish)).find(Boolean) ?? 'accounting';
  return succeed({ ...capabilities, offered });
});

/** Every entry asks for a fresh hand-over. */
export async function enterMode(mode: ModeKey): Promise<Result<Panel>> {
  // Code and token are fetched together to save a round trip. A failed import becomes undefined
  // instead of rejecting, so the hand-over's own error can be reported first. Accounting needs no
  // hand-over.
  const [panel, handOver] = await Promise.all([
    MODES[mode].load().catch(() => undefined),
    mode === 'accounting' ? undefined : portal.call('POST /portals/customer/modes/enter', { body: { mode } }),
  ]);
  if (handOver && !handOver.ok) return handOver;
  if (!panel) return fail(lang('Network error.', 'Hitilafu ya mtandao.'));
  // Runs after both parts have arrived. Views without a start are ready at once; a failed start is
  // returned in place of the panel.
  const started = await panel.start?.(handOver?.data.token);
  return started && !started.ok ? started : succeed(panel);
}
