import '#ui/theme/base.css';
import { createElement, render } from 'preact';
import { trackConversions } from '#shell/public/conversions.ts';
import { DemoPage } from './demo-page.tsx';

// Whatever this browser has stored, the demo is a visitor's.
Object.assign(globalThis, { VexlaAuth: null });

trackConversions();
render(createElement(DemoPage, null), document.body);
