import '#ui/theme/base.css';
import { createElement, render } from 'preact';
import { KitPage } from './kit-page.tsx';

render(createElement(KitPage, null), document.body);
