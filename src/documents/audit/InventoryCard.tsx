import { Link } from 'react-router';
import type { InventoryItem } from '../../core/contracts/projectAudit.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { objectPath } from '../../core/display/objectPath.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { useCableNames } from '../../editing/cables/useCableNames.ts';
import { useProjectCables } from '../../editing/cables/useProjectCables.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { nameKind } from '../planning/names.ts';
import { PlanLink } from '../planning/PlanSources.tsx';
import { type InventoryKind, itemPath, nameItem } from './auditPaths.ts';

interface Props {
  readonly projectId: string;
  readonly kind: InventoryKind;
  readonly item: InventoryItem;
}

/** An object with its cables, and with the splices proposed and planned for it. */
export function InventoryCard({ projectId, kind, item }: Props) {
  const { t, tFirst } = useTexts();
  const projectCables = useProjectCables(projectId, kind === 'CableConnection');
  const { reserves, unknownPhysicalLinks, truncated, cables, generationDiagnostics } = item;
  const { proposals, plans, assignments } = item;
  return (
    <li className="panel">
      <div className="heading">
        <h3>
          {kind === 'Evs' && 'EVS '}
          {nameItem(item, kind, projectCables) || t(`projectAudit.kinds.${kind}`)}
        </h3>
        <PlanLink to={itemPath(projectId, kind, item)} />
      </div>
      <p>
        {t('projectAudit.reserves')}: {reserves} · {t('projectAudit.unknownEnds')}: {unknownPhysicalLinks}
        <br />
        {t('projectAudit.cables')}: {cables.length} · {t('projectAudit.evidence.UNRESOLVED')}:{' '}
        {generationDiagnostics.length}
      </p>
      {truncated && <p role="alert">{t('projectAudit.truncated')}</p>}
      {kind === 'Evs' && <EvsFacts item={item} />}
      {(proposals.length > 0 || plans.length > 0) && (
        <ul className="plain-lines">
          {proposals.map(({ proposalKind, state, reviewCategory, _count }) => {
            const status = state === 'OPEN' ? reviewCategory : state;
            return (
              <li key={`${proposalKind} ${state} ${reviewCategory}`}>
                {nameKind(proposalKind)} · {tFirst([`planning.status.${status}`]) ?? status}: {_count}
              </li>
            );
          })}
          {plans.map(({ id, status }) => (
            <li key={id}>
              {t(`planning.status.${status}`)} ·{' '}
              {assignments.find(({ planId }) => planId === id)?._count ?? 0}
            </li>
          ))}
        </ul>
      )}
      <CollapsibleSection title={t('projectAudit.chain')} onDemand>
        <PhysicalChain projectId={projectId} item={item} />
      </CollapsibleSection>
    </li>
  );
}

type AuditedCable = InventoryItem['cables'][number];

function PhysicalChain({ projectId, item }: Omit<Props, 'kind'>) {
  const { t } = useTexts();
  const { muffen, cables, mainCables, plannedEvs, plans } = item;
  const nameCable = useCableNames(projectId, [...cables, ...(mainCables ?? [])]);

  /** Names the cable's roles in the object's plans: incoming, outgoing or both. */
  function nameRoles({ id }: AuditedCable): string {
    const roles = plans.flatMap((plan) =>
      plan.cables.flatMap(({ connectionId, role }) => (connectionId === id && role ? [role] : [])),
    );
    return [...new Set(roles)].map((role) => t(`reziz.roles.${role}`)).join(' / ');
  }
  const countContinuities = ({ continuitySources, continuityTargets }: AuditedCable) =>
    `${continuitySources.length + continuityTargets.length} ${t('projectAudit.continuities')}`;

  return (
    <ul className="plain-lines">
      {muffen?.map(({ id, designation }) => (
        <li key={id}>
          <Link className="plan-link" to={objectPath(projectId, 'Muffe', id)}>
            {cleanLabel(designation, t('projectAudit.kinds.Muffe'))}
          </Link>
        </li>
      ))}
      {cables.map((cable) => (
        <li key={cable.id}>
          <b>{nameCable(cable)}</b> ·{' '}
          {[
            `${cable.rezizCount ?? '—'}F`,
            `${cable.ends.length}/2`,
            `${cable._count.tubes} Bd`,
            countContinuities(cable),
            nameRoles(cable),
          ]
            .filter(Boolean)
            .join(' · ')}
        </li>
      ))}
      {mainCables?.map((cable) => (
        <li key={cable.id}>
          {t('projectAudit.mainCable')}: <b>{nameCable(cable)}</b> · {cable.rezizCount ?? '—'}F ·{' '}
          {cable.ends.length}/2 · {countContinuities(cable)}
        </li>
      ))}
      {plannedEvs && plannedEvs.length > 0 && (
        <li>
          {t('projectAudit.plannedEvs')}: {plannedEvs.join(' · ')}
        </li>
      )}
    </ul>
  );
}

function EvsFacts({ item: { occupancyConfirmedAt, evsAudit } }: Pick<Props, 'item'>) {
  const { t } = useTexts();
  return (
    <>
      <p>{t(occupancyConfirmedAt ? 'planning.occupancyKnown' : 'planning.occupancyUnknown')}</p>
      <p>
        {t('projectAudit.evsLevels', {
          number: evsAudit?.numberVerified ? 1 : 0,
          links: evsAudit?.linksVerified ?? 0,
          candidates: evsAudit?.linkCandidates ?? 0,
          positions: evsAudit?.positionsVerified ?? 0,
        })}
      </p>
      <ul className="positions">
        {evsAudit?.positions.map(({ id, cassetteNumber, code, state }) => (
          <li key={id}>
            <b>
              {cassetteNumber}/{code}
            </b>{' '}
            · 12F · {t(`planning.positionStates.${state}`)}
          </li>
        ))}
      </ul>
    </>
  );
}
