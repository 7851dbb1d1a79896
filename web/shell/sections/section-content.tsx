/*
 * Draws the main area of the page: the mode switch, the page's banner and notices, the phone home,
 * and the section on show. The section follows the `sectionCode` signal, which moves between
 * loading, loaded, failed and none as its code is fetched elsewhere. While a phone home is on its
 * way, a placeholder stands in for a section that has not been drawn yet. A fault while a view is
 * drawn is caught around that view alone.
 */
import { CloudOff, FolderLock, RotateCw, TriangleAlert } from 'lucide-preact';
import type { ComponentType } from 'preact';
import { useErrorBoundary, useLayoutEffect, useRef } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { forgetLostScripts } from '#core/web-app/lost-scripts.ts';
import { Button } from '#ui/actions/button.tsx';
import { classNames } from '#ui/class-names.ts';
import { WORDS } from '#ui/common-words.ts';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { activeMode, currentPage } from '../current-page.ts';
import { ModeSwitch } from '../modes/mode-switch.tsx';
import { hasHome, isHomeComing } from '../phone/home-code.ts';
import { PhoneHomeSlot } from '../phone/phone-home-slot.tsx';
import { sectionCode } from './section-code.ts';
import { shownSectionId } from './section-navigation.ts';
import './section-content.css';

function ReloadButton() {
  // The reload waits until the lost scripts are forgotten. Only a reload helps, because a browser
  // remembers a failed import for as long as the page lives.
  return (
    <Button icon={RotateCw} onClick={() => forgetLostScripts().then(() => location.reload())}>
      {lang('Try again', 'Jaribu tena')}
    </Button>
  );
}

/** A fault in one screen leaves the frame, and the way to the other screens, standing. */
function GuardedView({ View }: { View: ComponentType }) {
  // The caught fault stays with this component, so the message remains until the view is mounted
  // afresh.
  const [error] = useErrorBoundary((fault) => reportError(fault));
  if (!error) return <View />;
  return (
    <EmptyState
      icon={TriangleAlert}
      title={lang('Something went wrong on this screen.', 'Hitilafu imetokea kwenye skrini hii.')}
      action={<ReloadButton />}
    />
  );
}

function Placeholder() {
  return (
    <div class="section-placeholder" role="status" aria-label={WORDS.loading()}>
      <span />
      <span />
      <span />
    </div>
  );
}

function SectionBody() {
  const code = sectionCode.value;
  // Sections that borrow one view share its owner, so a move between them keeps the view and its
  // state. Another owner mounts a new guard, which also clears a fault caught in the last one.
  if (code.status === 'loaded') return <GuardedView key={code.owner} View={code.View} />;
  if (code.status === 'loading') return <Placeholder />;
  if (code.status === 'none') {
    return (
      <EmptyState
        icon={FolderLock}
        title={lang('Your role opens no section of this app.', 'Jukumu lako halifungui sehemu yoyote ya programu hii.')}
      />
    );
  }
  // Only `failed` is left here.
  return (
    <div role="alert">
      <EmptyState
        icon={CloudOff}
        title={lang('Could not load this section.', 'Imeshindwa kupakia sehemu hii.')}
        action={<ReloadButton />}
      >
        {lang('Check your connection and try again.', 'Angalia mtandao wako kisha ujaribu tena.')}
      </EmptyState>
    </div>
  );
}

export function SectionContent() {
  const { Banner, Notices } = currentPage.value;
  // Mode and section last drawn, as in `sales:quotes`. It starts empty, which equals no real pair,
  // so the first section does wait for a home. A ref serves, as a change to it must not cause
  // another drawing.
  const drawn = useRef('');
  // Another section starts at its top. As a layout effect this runs before the browser paints, so
  // the old scroll position is not seen.
  useLayoutEffect(() => scrollTo(0, 0), [shownSectionId.value]);

  // What a member has begun in the section stays when the window becomes as narrow as a phone.
  const shown = `${activeMode.value?.id}:${shownSectionId.value}`;
  // If `sales:quotes` is already drawn when the window narrows, the two are equal and the section
  // stays mounted beside the coming home. Had it given way to the placeholder, its half-filled
  // form would be gone.
  const waitsForHome = isHomeComing.value && drawn.current !== shown;
  // Noted only when really drawn. Noting it during the wait would end the wait at the next redraw.
  if (!waitsForHome) drawn.current = shown;
  const isBusy = waitsForHome || sectionCode.value.status === 'loading';

  // The mode's id as key mounts the section anew when the mode changes, even where both modes show
  // the same view.
  return (
    <main id="content" class={classNames('page-content', hasHome.value && 'has-home')} tabIndex={-1} aria-busy={isBusy}>
      <ModeSwitch />
      {Banner && <Banner />}
      <PhoneHomeSlot />
      {Notices && <Notices />}
      {waitsForHome ? <Placeholder /> : <SectionBody key={activeMode.value?.id} />}
    </main>
  );
}
