// Runs inline in every page's head, before the first paint. Keep it tiny.
import { markLanguage, storedLanguage } from '#core/language-storage.ts';

markLanguage(storedLanguage());
