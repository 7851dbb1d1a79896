import { computed, type ReadonlySignal, signal } from '@preact/signals';
import { type Query, withQuery } from './requests/request.ts';
import { pageAddress } from './session/landing/page-address.ts';

export interface PageNavigator {
  activeSection: ReadonlySignal<string>;
  sectionQuery: ReadonlySignal<URLSearchParams>;
  showSection: (id: string, query?: Query) => boolean;
  runAction: (name: string) => boolean;
}

/** Filled by the shell when a module page starts. */
export const navigatorSlot = signal<PageNavigator>();

/** The id of the section on show. */
export const activeSection = computed(() => navigatorSlot.value?.activeSection.value ?? '');

/** The query that the section on show was opened with, as `status` in `?tab=invoices&status=overdue`. */
export const sectionQuery = computed(() => navigatorSlot.value?.sectionQuery.value ?? new URLSearchParams());

/** Moves to a section of this page. Answers false, and stays, when the member has no such section. */
export function showSection(id: string, query?: Query): boolean {
  return navigatorSlot.peek()?.showSection(id, query) ?? false;
}

/** Runs an action of this page's declaration. Answers false when the member has no such action. */
export function runPageAction(name: string): boolean {
  return navigatorSlot.peek()?.runAction(name) ?? false;
}

/** `/CRM/` gives `crm`. */
export function moduleSlug(module: string): string {
  return module.replaceAll(/^\/+|\/+$/g, '').toLowerCase();
}

/** The address of a module's page, with a `tab`, an `action` or a record to open there. */
export function moduleLink(module: string, query: Query = {}): string {
  // Encoded, so that no module name can turn the link into an address of another host.
  const path = moduleSlug(module).split('/').map(encodeURIComponent).join('/');
  return pageAddress(withQuery(`/${path}/`, query));
}
