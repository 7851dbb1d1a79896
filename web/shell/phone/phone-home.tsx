/*
 * Draws the home that stands above a page's landing section on a phone: greeting, headline figure,
 * smaller figures, action buttons and tiles. PhoneHomeScreen calls the page's figures function
 * while rendering and hands the parts down to small components. They share one masked signal, so a
 * single toggle hides the amounts in the headline, pill and ticker together. Where there is a next
 * step, it replaces the pill and ticker.
 */
import { signal } from '@preact/signals';
import { Eye, EyeOff, Plus, Zap } from 'lucide-preact';
import type { ComponentType } from 'preact';
import { lang } from '#core/language.ts';
import { actor } from '#core/session/session-store.ts';
import { readStored, writeStored } from '#core/storage/storage.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { classNames } from '#ui/class-names.ts';
import { WORDS } from '#ui/common-words.ts';
import { Avatar } from '#ui/display/avatar.tsx';
import type { NextStep } from '#ui/feedback/next-step.tsx';
import { pageActions } from '../current-page.ts';
import { pageTitle } from '../frame/page-identity.ts';
import { runAction } from '../links/page-actions.ts';
import type { HomeFigure, HomeFigures, HomePill, PhoneHome } from '../page-declaration.ts';
import { greetingName, isNegativeFigure, splitFigure } from './home-figures.ts';
import { SectionTiles } from './section-tiles.tsx';
import './phone-home.css';
import './tile-grid.css';

const MASKED_KEY = 'vexla-home-masked';
const MASK = '••••';
/**
 * Counted in characters of the amount without its unit: "121,000,000" is 11 and still fits,
 * "1,210,000,000" is 13 and gets the smaller style class.
 */
const LONG_FIGURE = 11;
const LONG_PILL = 34;
const pillTones = { pos: 'success', neg: 'danger', warn: 'warning', info: 'info' };

/** For a member who opens the app where others can see the screen. */
const masked = signal(readStored(MASKED_KEY) === '1');

/**
 * Reads the signal during render, so each component that calls it is drawn again when the mask is
 * toggled.
 */
const shown = (value: string) => (masked.value ? MASK : value);

function toggleMask() {
  masked.value = !masked.value;
  writeStored(MASKED_KEY, masked.value ? '1' : null);
}

function Greeting({ period, words }: Pick<HomeFigures, 'period' | 'words'>) {
  const { displayName, fullName, email = '' } = actor.value ?? {};
  // Uses || and not ??, so an empty name also falls through to the next. The last resort is the
  // part of the email before the @.
  const name = displayName || fullName || email.replace(/@.*/, '');
  return (
    <div class="vxmh-greeting">
      <Avatar name={name} />
      <p>
        {words?.greeting ?? lang('Hello,', 'Habari,')} <strong class="truncate">{greetingName(name)}</strong>
      </p>
      {period && (
        <select
          class="vxmh-period"
          aria-label={WORDS.period()}
          value={period.value}
          onChange={(event) => period.onChange(event.currentTarget.value)}
        >
          {period.options.map(({ value, label }) => (
            <option value={value}>{label}</option>
          ))}
        </select>
      )}
      <IconButton
        icon={masked.value ? EyeOff : Eye}
        label={
          masked.value
            ? lang('Show figures', 'Onyesha takwimu')
            : (words?.hide ?? lang('Hide figures', 'Ficha takwimu'))
        }
        onClick={toggleMask}
      />
    </div>
  );
}

function Headline({ label, value = '' }: HomeFigure) {
  const { amount, unit } = splitFigure(value);
  // A missing amount shows a dash even when masked, as there is nothing to hide. The length is
  // taken after masking, so a masked amount is never long. The unit stays readable beside the
  // mask.
  const text = amount ? shown(amount) : '–';
  return (
    <div>
      <p class="muted">{label}</p>
      <p class={classNames('vxmh-figure figure', text.length > LONG_FIGURE && 'is-long')}>
        {text} <span class="vxmh-cur">{unit}</span>
      </p>
    </div>
  );
}

function Pill({ label, value, note = '', icon: Icon, tone }: HomePill) {
  // The empty paragraph holds the pill's room until its value is known.
  if (!value) return <p class="vxmh-pill" />;
  // Measured on the real value and not the mask, so hiding the figures does not change the pill's
  // style.
  const isLong = `${note}${value}${label}`.length > LONG_PILL;
  return (
    <p
      class={classNames('vxmh-pill', isLong && 'is-long')}
      data-tone={pillTones[tone ?? (isNegativeFigure(value) ? 'neg' : 'pos')]}
    >
      {Icon && <Icon size={14} aria-hidden="true" />}
      {note && <span class="figure">{note} ·</span>}
      <strong class="figure">{shown(value)}</strong> {label}
    </p>
  );
}

function Ticker({ figures, name }: { figures: HomeFigure[]; name: string | undefined }) {
  // Figures without a value are left out, and the rebuilt object lets the type say that value is
  // present.
  const ticks = figures.flatMap(({ value, ...figure }) => (value ? [{ ...figure, value }] : []));
  if (ticks.length === 0) return <div class="vxmh-ticker" />;
  // In the copy the buttons leave the tab order. Its paragraph is aria-hidden, and without the -1
  // the keyboard could land on a button that a screen reader does not announce.
  const run = (isCopy = false) =>
    ticks.map(({ label, value, note, open }) => {
      const text = (
        <>
          <strong>{label}</strong> {shown(value)} {note}
        </>
      );
      if (!open) return <span class="figure">{text}</span>;
      return (
        <button type="button" class="figure" tabIndex={isCopy ? -1 : undefined} onClick={() => open()}>
          {text}
        </button>
      );
    });
  // The run stands twice, so that the loop has no seam. Focus, or a touch, holds it still.
  return (
    <div class="vxmh-ticker" role="group" aria-label={name ?? lang('More figures', 'Takwimu zaidi')} tabIndex={0}>
      <div class="vxmh-ticker-track" style={{ '--ticks': ticks.length }}>
        <p>{run()}</p>
        <p aria-hidden="true">{run(true)}</p>
      </div>
    </div>
  );
}

/** Each button sinks with the square of its distance from the middle, so the rail turns like a wheel as it scrolls. */
function bendRail(rail: HTMLElement | null): void {
  // A ref is called with null when the list goes away. As the ref is an inline function, it also
  // runs after each render, which bends buttons that have just been added.
  if (!rail) return;
  const half = rail.clientWidth / 2;
  for (const item of rail.querySelectorAll('li')) {
    // The distance is 0 in the middle and 1 or -1 at the edges. In a rail 360 wide, unscrolled, a
    // button centred at 270 gives (270 - 180) / 180 = 0.5 and sinks by 0.25.
    const distance = (item.offsetLeft + item.offsetWidth / 2 - rail.scrollLeft - half) / half;
    // The cap stops buttons far outside the view from sinking without limit.
    item.style.setProperty('--sink', String(Math.min(distance ** 2, 1.3)));
  }
}

function ActionRail({ rail }: Pick<PhoneHome, 'rail'>) {
  // Without a declared rail, all the page's actions are shown in the order of their map.
  const buttons = (rail ?? [...pageActions.value.keys()]).flatMap((entry) => {
    const { action: name, label, noPlus = false } = typeof entry === 'string' ? { action: entry } : entry;
    const action = pageActions.value.get(name);
    // A rail may name an action that the page does not currently offer; such an entry is dropped,
    // so the click handler is given only names found here. An entry's own label wins over the
    // action's.
    return action ? [{ name, noPlus, label: (label ?? action.label)(), Icon: action.icon ?? Zap }] : [];
  });
  if (buttons.length === 0) return null;
  return (
    <ul class="vxmh-rail plain-list" ref={(list) => bendRail(list)} onScroll={(event) => bendRail(event.currentTarget)}>
      {buttons.map(({ name, label, Icon, noPlus }) => (
        <li key={name}>
          <button type="button" class="tile" onClick={() => runAction(name)}>
            <span class="vxmh-disc" aria-hidden="true">
              <Icon size={22} />
              {!noPlus && Icon !== Plus && <Plus class="vxmh-plus" />}
            </span>
            {label}
          </button>
        </li>
      ))}
    </ul>
  );
}

/** It takes the room of the smaller figures, which a company that has yet to begin does not have. */
function FirstStep({ text, label, run }: NextStep) {
  return (
    <div class="vxmh-step">
      <p>{text}</p>
      <Button variant="primary" onClick={run}>
        {label}
      </Button>
    </div>
  );
}

interface PhoneHomeScreenProps {
  home: PhoneHome;
  figures: () => HomeFigures;
  AppTiles: ComponentType | undefined;
}

/** Each figure has its room before it is known, so that nothing moves under the thumb. */
export function PhoneHomeScreen({ home, figures, AppTiles }: PhoneHomeScreenProps) {
  // Signals read inside figures are tracked by this render, so the screen follows them without
  // props changing.
  const { headline, pill, ticker, period, words, nextStep } = figures();
  return (
    <section class="vxmh" aria-label={words?.name ?? lang('Home', 'Mwanzo')}>
      <div class="vxmh-wallet">
        <h1 class="vxmh-app truncate">{pageTitle.value}</h1>
        <Greeting period={period} words={words} />
        <Headline {...headline} />
        {nextStep && <FirstStep {...nextStep} />}
        {!nextStep && pill && <Pill {...pill} />}
        {!nextStep && ticker && <Ticker figures={ticker} name={words?.ticker} />}
        <ActionRail rail={home.rail} />
      </div>
      {home.tiles === 'apps' ? (
        AppTiles && <AppTiles />
      ) : (
        <SectionTiles tiles={home.tiles} moreTiles={home.moreTiles} />
      )}
    </section>
  );
}
