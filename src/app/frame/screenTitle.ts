/*
 * Maps an address to a translated title. The path is split into segments, and screenTitle handles
 * the special project addresses before it turns to the lookup tables. Addresses outside
 * '/projects' go to hubTitle, and those of a single object in a project go to objectTitle. Both
 * return text keys, which screenTitle translates. Unknown addresses end at a general title, which
 * screenName in tabTitle.ts recognizes and tries to replace with a more specific one.
 */
import { type TextKey, translate, translateFirst } from '../../translations/translate.ts';
import { withoutTrailingSlash } from '../routes/withoutTrailingSlash.ts';

/** Returns the title of the screen at an address, in the active language. */
export function screenTitle(path: string): string {
  // slice(1) drops the empty part before the leading slash. '/projects/P/kvz/K/photos' gives
  // project 'P', section 'kvz', object 'K', view 'photos' and an empty further.
  const [area, project, section, object, view, ...further] = withoutTrailingSlash(path).split('/').slice(1);
  if (area !== 'projects') return translate(hubTitle(area, project));
  if (project === undefined) return translate('screenNav.titles.projects');
  // Only the bare '/projects/new' is the form; with a section after it, 'new' is treated like a
  // project ID.
  if (project === 'new' && section === undefined) return translate('newProject');
  if (project.startsWith('import')) return translate('screenNav.titles.import');
  if (section === 'module' && object) {
    // A module without a translated title shows its segment from the address.
    return translateFirst([`screenNav.modules.${object}.title`]) ?? object;
  }
  if (section === undefined) return translate('screenNav.titles.project');
  // Must come before the object lookup, so that '/projects/P/network-planning/kvz/new' is titled
  // as planning and not as a new cabinet.
  if (section.startsWith('network-planning') || section.startsWith('splice-planning')) {
    return translate('screenNav.titles.planning');
  }
  if (object === undefined) return translate(sectionTitles.get(section) ?? 'screenNav.titles.project');
  return translate(objectTitle(section, object, view, further));
}

function hubTitle(area: string | undefined, tool: string | undefined): TextKey {
  if (area?.startsWith('admin'))
    return tool === 'trash' ? 'screenNav.titles.trash' : 'screenNav.titles.admin';
  // The table applies only to an area without a second segment: '/browse/kvz' yields false here
  // and falls through to the brand.
  return (tool === undefined && hubTitles.get(area ?? '')) || 'brand';
}

function objectTitle(
  section: string,
  object: string,
  view: string | undefined,
  further: readonly string[],
): TextKey {
  // Has to precede the check below, which would give '/pops/Q/evs/E' the brand because further is
  // ['E'].
  if (section === 'pops' && view === 'evs' && further.length === 1) return 'screenNav.titles.evs';
  // Deeper addresses, such as '/kvz/K/allocate/M/C' with further ['M', 'C'], have no title of
  // their own.
  if (further.length > 0) return 'brand';
  if (section === 'kvz' && object === 'new') return 'newKvz';
  // Without a view, the key becomes 'kvz/undefined', which is in no table, so the object's title
  // is used. An unknown view falls back the same way.
  return viewTitles.get(`${section}/${view}`) ?? objectTitles.get(section) ?? 'brand';
}

type Titles = ReadonlyMap<string, TextKey>;

/**
 * A Map finds only its own entries. With a plain object, the address '/constructor' would find an
 * inherited member instead of falling back to the brand.
 */
const hubTitles: Titles = new Map([
  ['materials', 'materials.title'],
  ['cloud-storage', 'cloudStorage.title'],
  ['tasks', 'screenNav.titles.tasks'],
  ['offline', 'screenNav.titles.offline'],
  ['settings', 'screenNav.titles.settings'],
  ['more', 'screenNav.titles.more'],
  ['users', 'screenNav.titles.users'],
]);

const sectionTitles: Titles = new Map([
  ['kvz', 'screenNav.projectTiles.kvz'],
  ['muffen', 'screenNav.projectTiles.muffen'],
  ['popEvs', 'screenNav.projectTiles.popEvs'],
  ['cables', 'screenNav.projectTiles.cables'],
  ['history', 'screenNav.projectTiles.history'],
  ['documents', 'screenNav.projectTiles.documents'],
  ['topology', 'screenNav.modules.topology.title'],
  ['map', 'screenNav.titles.map'],
  ['period-report', 'periodReport.title'],
  ['work.title', 'screenNav.projectTiles.progress'],
  ['tools', 'screenNav.projectTiles.adminSettings'],
  ['splices', 'ui339.categories.splice'],
  ['comments', 'comments'],
  ['manage', 'trash.manage'],
]);

const objectTitles: Titles = new Map([
  ['kvz', 'screenNav.titles.kvz'],
  ['muffen', 'screenNav.titles.muffe'],
  ['pops', 'screenNav.titles.pop'],
  ['cables', 'screenNav.titles.cable'],
  ['splices', 'screenNav.titles.spliceTask'],
  ['schachts', 'screenNav.titles.schacht'],
  ['bundles', 'screenNav.titles.bundle'],
  ['documents', 'screenNav.projectTiles.documents'],
]);

const viewTitles: Titles = new Map([
  ['kvz/checklist', 'screenNav.kvzTiles.checklist'],
  ['kvz/cassettes', 'screenNav.kvzTiles.cassettes'],
  ['kvz/cables', 'screenNav.kvzTiles.cables'],
  ['kvz/trace', 'screenNav.kvzTiles.trace'],
  ['kvz/photos', 'screenNav.kvzTiles.photos'],
  ['kvz/comments', 'screenNav.kvzTiles.comments'],
  ['kvz/details', 'screenNav.kvzTiles.details'],
  ['kvz/splice', 'ui339.views.splice'],
  ['kvz/history', 'history'],
  ['muffen/checklist', 'screenNav.muffeTiles.checklist'],
  ['muffen/splice-map', 'screenNav.muffeTiles.spliceMap'],
  ['muffen/works', 'screenNav.muffeTiles.works'],
  ['muffen/trace', 'screenNav.muffeTiles.trace'],
  ['muffen/photos', 'screenNav.muffeTiles.photos'],
  ['muffen/comments', 'screenNav.muffeTiles.comments'],
  ['muffen/details', 'screenNav.muffeTiles.details'],
  ['muffen/history', 'history'],
  ['pops/evs', 'screenNav.popTiles.evs'],
  ['pops/splice-plan', 'screenNav.popTiles.splicePlan'],
  ['pops/cables', 'screenNav.popTiles.cables'],
  ['pops/installation', 'screenNav.popTiles.installation'],
  ['pops/photos', 'screenNav.popTiles.photos'],
  ['pops/comments', 'screenNav.popTiles.comments'],
  ['pops/details', 'screenNav.popTiles.details'],
  ['pops/trace', 'screenNav.kvzTiles.trace'],
  ['pops/history', 'history'],
]);
