import {
  Cable,
  ClipboardCheck,
  FileText,
  type LucideIcon,
  Server,
  ServerCog,
  Settings,
  Split,
  Waypoints,
} from 'lucide-react';
import { useState } from 'react';
import { Link, useLocation } from 'react-router';
import { z } from 'zod';
import type { WorkObjectKind } from '../../core/contracts/work.ts';
import { MenuList } from '../../core/ui/MenuList.tsx';
import { BackLink } from '../../editing/BackLink.tsx';
import { RemoteObjectPicker } from '../../editing/pickers/RemoteObjectPicker.tsx';
import type { TextKey } from '../../translations/translate.ts';
import { useTexts } from '../../translations/useTexts.ts';

const tools: readonly (readonly [path: string, label: TextKey, icon: LucideIcon])[] = [
  ['tools', 'ui339.tools.settings', Settings],
  ['planning', 'ui339.tools.fibers', Waypoints],
  ['evs', 'ui339.tools.evs', Server],
  ['bundles', 'ui339.tools.bundles', Cable],
  ['projectAudit.section', 'manualPlanning.actions.validate', ClipboardCheck],
  ['documents', 'manualPlanning.actions.documents', FileText],
  ['network-planning/muffen', 'manualPlanning.actions.muffePlans', Split],
  ['network-planning/popEvs', 'manualPlanning.actions.popPlans', ServerCog],
];

/** Router state of links to this page: the closure or POP that is preselected here. */
const GivenOwner = z.object({ kind: z.enum(['Muffe', 'Pop']), id: z.string() });
export type GivenOwner = z.infer<typeof GivenOwner>;

/** Links to the tools for everything that the three steps of planning can't do. */
export function AdvancedTools({ projectId }: { readonly projectId: string }) {
  const { t } = useTexts();
  const given = GivenOwner.safeParse(useLocation().state).data;
  const ownerChoice = <OwnerChoice projectId={projectId} given={given} />;
  return (
    <>
      <div className="planning-head">
        <BackLink to={`/projects/${projectId}/network-planning`} label="screenNav.back" />
        <h1>{t('planningFlow.advanced')}</h1>
      </div>
      <div className="advanced-tools">
        {given && ownerChoice}
        <MenuList
          items={tools.map(([path, label, icon]) => ({
            to: `/projects/${projectId}/${path}`,
            label: t(label),
            icon,
          }))}
        />
        {!given && ownerChoice}
      </div>
    </>
  );
}

const owners = [
  ['Kvz', 'KVz', (id: string) => `advanced/kvz/${id}/cables`],
  ['Muffe', 'Muffe', (id: string) => `muffen/${id}/plan`],
  ['Pop', 'PoP', (id: string) => `popEvs/${id}/plan`],
] as const satisfies readonly (readonly [WorkObjectKind, string, (id: string) => string])[];

interface ChoiceProps {
  readonly projectId: string;
  readonly given: GivenOwner | undefined;
}

/** Selects a cabinet, closure or POP, and links to its advanced planning screen. */
function OwnerChoice({ projectId, given }: ChoiceProps) {
  const { t } = useTexts();
  const [kind, setKind] = useState<WorkObjectKind>(given?.kind ?? 'Muffe');
  const [id, setId] = useState(given?.id ?? '');
  const pathOf = owners.find(([owner]) => owner === kind)?.[2];
  return (
    <section className="panel">
      <p className="soft">{t('planningFlow.advancedHint')}</p>
      <label>
        {t('reziz.objectType')}
        <select
          value={kind}
          onChange={({ target }) => {
            setKind(owners.find(([owner]) => owner === target.value)?.[0] ?? 'Muffe');
            setId('');
          }}
        >
          {owners.map(([owner, name]) => (
            <option key={owner} value={owner}>
              {name}
            </option>
          ))}
        </select>
      </label>
      <RemoteObjectPicker
        projectId={projectId}
        kind={kind}
        value={id}
        onChange={(chosen) => setId(chosen ?? '')}
        title={t('planning.owner')}
      />
      {id !== '' && pathOf && (
        <Link to={`/projects/${projectId}/network-planning/${pathOf(id)}`} className="button primary">
          {t('planningFlow.openAdvanced')}
        </Link>
      )}
    </section>
  );
}
