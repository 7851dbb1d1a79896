import { effect, signal } from '@preact/signals';
import type { ComponentType } from 'preact';
import { notePending } from '#core/requests/page-reads.ts';
import { pause } from '#core/time/pause.ts';
import { sectionTree } from '../current-page.ts';
import { savesData, whenIdle } from '../on-demand.ts';
import type { ViewCode, ViewLoader } from '../page-declaration.ts';
import { shownSection } from './section-navigation.ts';
import { flattenSections, type SectionNode } from './section-tree.ts';

type SectionCode = { status: 'loading' | 'failed' | 'none' } | { status: 'loaded'; owner: string; View: ComponentType };

/** The page's own data has the network to itself for this long before the other sections are fetched. */
const PREFETCH_DELAY_MS = 2500;

/** A member who types or chooses has the processor until nothing has been entered for this long. */
const STILL_MS = 1000;

/** Code that has arrived is running well within this, and a reply that left with the session's check is not far behind. */
const BRIEF_WAIT_MS = 120;

let shownCodeLoading: Promise<ViewCode | undefined> | undefined;

const loadedViews = new WeakMap<ViewLoader, ViewCode>();

export const sectionCode = signal<SectionCode>({ status: 'loading' });

async function loadView(view: ViewLoader): Promise<ViewCode | undefined> {
  try {
    const code = loadedViews.get(view) ?? (await view());
    loadedViews.set(view, code);
    return code;
  } catch (error) {
    console.warn('[shell] a section did not load', error);
    return undefined;
  }
}

function present(node: SectionNode | undefined): void {
  if (!node?.view) {
    sectionCode.value = { status: 'none' };
    return;
  }
  const { view, viewOwner: owner } = node;
  const ready = loadedViews.get(view);
  const current = sectionCode.peek();
  if (ready) sectionCode.value = { status: 'loaded', owner, View: ready.View };
  // A page that declares its sections afresh hands over a new loader for the view already on show.
  else if (current.status !== 'loaded' || current.owner !== owner) sectionCode.value = { status: 'loading' };
  if (ready) return;

  const loading = loadView(view);
  notePending(loading);
  shownCodeLoading = loading.then((code) => {
    if (shownSection.peek()?.view !== view) return undefined;
    sectionCode.value = code ? { status: 'loaded', owner, View: code.View } : { status: 'failed' };
    return code;
  });
}

/**
 * Lets the frame and its section be laid out once, together, when the section's code and data are here or about to come.
 * A phone home covers the section, and is shown without it.
 */
export function waitBrieflyForSection(homeLoading?: Promise<unknown>): Promise<unknown> {
  const first = homeLoading ?? shownCodeLoading?.then((code) => code?.load?.());
  return Promise.race([first, pause(BRIEF_WAIT_MS)]);
}

export function followShownSection(): void {
  effect(() => present(shownSection.value));
}

/**
 * A browser remembers a failed import until the page reloads, so nothing is fetched ahead while offline. Answers whether
 * the section's code is here.
 */
export async function prefetchSection({ view }: SectionNode): Promise<boolean> {
  return !view || (navigator.onLine && (await loadView(view)) !== undefined);
}

/** Fetches one part of the page's code after another while the member pauses, up to the first that can't be had. */
export async function fetchWhenIdle(parts: () => readonly (() => Promise<unknown>)[]): Promise<void> {
  if (savesData()) return;
  let stillFrom = 0;
  const noteEntry = () => (stillFrom = performance.now() + STILL_MS);
  for (const type of ['pointerdown', 'input']) addEventListener(type, noteEntry, { capture: true, passive: true });
  await pause(PREFETCH_DELAY_MS);
  for (const fetchPart of parts()) {
    while (performance.now() < stillFrom) await pause(stillFrom - performance.now());
    await whenIdle();
    if (!navigator.onLine || (await fetchPart().catch(() => false)) === false) return;
  }
}

export const prefetchSectionsWhenIdle = (): Promise<void> =>
  fetchWhenIdle(() => flattenSections(sectionTree.peek()).map((node) => () => prefetchSection(node)));
