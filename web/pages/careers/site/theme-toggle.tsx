import { Moon, Sun } from 'lucide-preact';
import { useLayoutEffect, useState } from 'preact/hooks';
import { markAppearance, storedDensity, storedTheme, THEME_KEY } from '#core/appearance-storage.ts';
import { lang } from '#core/language.ts';
import { writeStored } from '#core/storage.ts';
import { IconButton } from '#ui/button.tsx';

const BROWSER_BAR_COLOURS = { light: '#ffffff', dark: '#010919' };

export function ThemeToggle() {
  const [theme, setTheme] = useState(storedTheme);
  const isDark = theme === 'dark';

  useLayoutEffect(() => {
    markAppearance(theme, storedDensity());
    document.querySelector('meta[name="theme-color"]')?.setAttribute('content', BROWSER_BAR_COLOURS[theme]);
  }, [theme]);

  function flip() {
    const next = isDark ? 'light' : 'dark';
    writeStored(THEME_KEY, next);
    setTheme(next);
  }

  return (
    <IconButton
      id="themeToggle"
      icon={isDark ? Sun : Moon}
      label={
        isDark
          ? lang('Switch to light theme', 'Tumia mandhari angavu')
          : lang('Switch to dark theme', 'Tumia mandhari meusi')
      }
      aria-pressed={isDark}
      onClick={flip}
    />
  );
}
