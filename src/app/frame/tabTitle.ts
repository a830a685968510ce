import { translate, translateFirst } from '../../translations/translate.ts';
import { screenTitle } from './screenTitle.ts';

/**
 * Returns the title of the browser's tab. The page's heading is needed, too: below a project, it names the project or
 * object, so that the tabs of two cabinets differ.
 */
export function tabTitle(path: string, heading: string): string {
  const name = screenName(path);
  const isInProject = path.startsWith('/projects/') && !heading.includes(name);
  const names = isInProject ? [heading, name] : [heading || name];
  return [...new Set([...names, translate('brand')])].filter((part) => part !== '').join(' – ');
}

/** Returns the screen's title, or the name of its list or tool if the title is only "Projekt" or the brand. */
export function screenName(path: string): string {
  const title = screenTitle(path);
  if (title !== translate('screenNav.titles.project') && title !== translate('brand')) return title;
  const [, area, first, section] = path.split('/');
  const tool = area === 'browse' ? first : section;
  const keys = ['projectTools', 'categories', 'tools'].map((table) => `ui339.${table}.${tool}`);
  return translateFirst(keys) ?? title;
}
