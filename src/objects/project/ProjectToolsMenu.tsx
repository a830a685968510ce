import {
  ClipboardCheck,
  FolderCog,
  Network,
  PenTool,
  Server,
  Settings,
  Table2,
  Users,
  Waypoints,
} from 'lucide-react';
import { MenuList } from '../../core/ui/MenuList.tsx';
import { everybodysTools, type ProjectTool } from '../../field-work/projectTools.ts';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly projectId: string;
  readonly isAdmin: boolean;
}

/** Links to the sections of a project that have no tile in its overview. */
export function ProjectToolsMenu({ projectId, isAdmin }: Props) {
  const { t } = useTexts();
  const tools = isAdmin ? [...officeTools, ...everybodysTools] : everybodysTools;
  return (
    <MenuList
      testId="project-tools-menu"
      items={tools.map(([section, label, icon]) => ({
        to: `/projects/${projectId}/${section}`,
        label: t(label),
        icon,
      }))}
    />
  );
}

const officeTools: readonly ProjectTool[] = [
  ['network-planning', 'planningFlow.title', Network],
  ['manage', 'trash.manage', FolderCog],
  ['projectSettings', 'ui339.projectTools.projectSettings', Settings],
  ['members', 'members', Users],
  ['planning', 'ui339.tools.fibers', Waypoints],
  ['evs', 'ui339.tools.evs', Server],
  ['reference', 'ui339.tools.reference', Table2],
  ['projectAudit.section', 'ui339.tools.projectAudit.section', ClipboardCheck],
  ['technicalChanges', 'ui339.tools.technicalChanges', PenTool],
];
