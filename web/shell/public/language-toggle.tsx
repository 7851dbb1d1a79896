import { Languages } from 'lucide-preact';
import { language, toggleLang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';

/** Names the other language in that language, for the reader who cannot read this one. */
export function LanguageToggle() {
  const isSwahili = language.value === 'sw';
  return (
    <Button variant="ghost" icon={Languages} lang={isSwahili ? 'en' : 'sw'} onClick={toggleLang}>
      {isSwahili ? 'English' : 'Kiswahili'}
    </Button>
  );
}
