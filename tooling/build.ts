// npm run build [-- --sizes] [-- --with-kit]
import { describeSize } from './build/first-view.ts';
import { buildWebApp } from './build/web-app.ts';

/**
 * A failed build rejects here, which ends the run before any sizes are printed.
 */
const sizes = await buildWebApp({ withKit: process.argv.includes('--with-kit') });
if (process.argv.includes('--sizes')) console.log(sizes.map(describeSize).join('\n'));
