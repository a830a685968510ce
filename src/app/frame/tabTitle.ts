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

/** Returns the screen's title, or the name of its list or tool if all that the title says is "Projekt". */
export function screenName(path: string): string {
  const title = screenTitle(path);
  if (title !== translate('screenNav.titles.project')) return title;
  const [, , , section] = path.split('/');
  return translateFirst([`ui339.projectTools.${section}`, `ui339.categories.${section}`]) ?? title;
}
