/*
 * Keeps the light or dark theme in one signal, shared by the `ThemeToggle` component and the
 * outside buttons given to `wireThemeToggle`. Both kinds of button call `flip`, which changes the
 * signal and stores the choice. Only the layout effect in `ThemeToggle` marks the page, so that
 * component must be mounted for a press to change the colours.
 */
import { effect, signal } from '@preact/signals';
import { Moon, Sun } from 'lucide-preact';
import { useLayoutEffect } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { markAppearance, storedDensity, storedTheme, THEME_KEY } from '#core/storage/appearance-storage.ts';
import { writeStored } from '#core/storage/storage.ts';
import { IconButton } from '#ui/actions/button.tsx';

const BROWSER_BAR_COLOURS = { light: '#ffffff', dark: '#010919' };

const theme = signal(storedTheme());

function flip() {
  theme.value = theme.value === 'dark' ? 'light' : 'dark';
  writeStored(THEME_KEY, theme.value);
}

const toggleLabel = () =>
  theme.value === 'dark'
    ? lang('Switch to light theme', 'Tumia mandhari meupe')
    : lang('Switch to dark theme', 'Tumia mandhari meusi');

/** For a button that stands outside the site's own frame. */
export function wireThemeToggle(button?: HTMLElement | null): void {
  button?.addEventListener('click', flip);
  // Runs at once and again on each change of theme, so the outside button stays right even when
  // the other one was pressed.
  effect(() => {
    button?.setAttribute('aria-pressed', String(theme.value === 'dark'));
    button?.setAttribute('aria-label', toggleLabel());
  });
}

export function ThemeToggle() {
  const isDark = theme.value === 'dark';

  // A layout effect runs before the browser paints, so the old colours do not flash up after a
  // change.
  useLayoutEffect(() => {
    markAppearance(theme.value, storedDensity());
    document.querySelector('meta[name="theme-color"]')?.setAttribute('content', BROWSER_BAR_COLOURS[theme.value]);
  }, [theme.value]);

  return (
    <IconButton
      id="themeToggle"
      icon={isDark ? Sun : Moon}
      label={toggleLabel()}
      aria-pressed={isDark}
      onClick={flip}
    />
  );
}
