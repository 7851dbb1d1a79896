/*
 * Lays out the public pages of the events product as one card with an icon, a title and a closing
 * line that repeats the title. `LinkedPage` maps the state of a resource onto such pages, with a
 * title each for a missing link, a failure and loading.
 */
import type { ComponentChildren } from 'preact';
import { showLanguage } from '#core/language.ts';
import '#ui/display/card.css';
import type { Loadable } from '#ui/feedback/loaded.tsx';
import { Skeleton } from '#ui/feedback/skeleton.tsx';
import './swahili-page.css';

export const showInSwahili = () => showLanguage('sw');

/** The one card of a public page of the events product. */
export function SwahiliPage({
  title,
  sub,
  children,
}: {
  title: string;
  sub?: string | undefined;
  children?: ComponentChildren;
}) {
  return (
    <main class="events-public">
      <div class="card">
        <header>
          <img src="/assets/solvane-icon-192.png" alt="" width={48} height={48} />
          <h1 id="title">{title}</h1>
          {sub && (
            <p id="sub" class="muted">
              {sub}
            </p>
          )}
        </header>
        {children}
      </div>
      <p class="muted">{`Vexla Events · ${title}`}</p>
    </main>
  );
}

/** What a guest's own link opens. There is no resource when the link names nothing. */
export function LinkedPage<Data>({
  resource,
  children,
}: {
  resource: Loadable<Data> | undefined;
  children: (data: Data) => ComponentChildren;
}) {
  const state = resource?.state.value;
  if (!state) return <SwahiliPage title="Kiungo si sahihi" />;
  if (state.status === 'failed') return <SwahiliPage title="Kadi haipatikani" />;
  // Loaded children are returned bare, so they must bring their own `SwahiliPage` if they want the
  // card.
  if (state.status === 'loaded') return <>{children(state.data)}</>;
  // Any state other than failed or loaded is shown as loading.
  return (
    <SwahiliPage title="Inapakia…">
      <Skeleton lines={5} />
    </SwahiliPage>
  );
}
