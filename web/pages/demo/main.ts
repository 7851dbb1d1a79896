import '#ui/theme/base.css';
import { createElement, render } from 'preact';
import { DemoPage } from './demo-page.tsx';

// Whatever this browser has stored, the demo is a visitor's.
Object.assign(globalThis, { VexlaAuth: null });

render(createElement(DemoPage, null), document.body);
