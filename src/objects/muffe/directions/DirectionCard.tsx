import { Building2, Cable, CircleDot, Ellipsis, Server } from 'lucide-react';
import { memo, useState } from 'react';
import { Link } from 'react-router';
import type { EndpointType } from '../../../core/contracts/enumerations.ts';
import type { MuffeCableWork } from '../../../core/contracts/muffe.ts';
import { formatReading } from '../../../core/display/decimals.ts';
import { formatMetres } from '../../../core/display/formatMetres.ts';
import { focusParentOnUnmount } from '../../../core/ui/focusParentOnUnmount.ts';
import { DirtyFlagContext } from '../../../core/ui/useDirtyFlag.ts';
import { CableLabel } from '../../../editing/cables/CableLabel.tsx';
import { useNavigateToComments } from '../../../editing/comments/useNavigateToComments.ts';
import { useGuardedPart } from '../../../editing/forms/useGuardedPart.ts';
import { objectRoute } from '../../../editing/objectRoute.ts';
import { PhotoQuickAdd } from '../../../photos/PhotoQuickAdd.tsx';
import { useTexts } from '../../../translations/useTexts.ts';
import { DirectionOffice } from './DirectionOffice.tsx';
import { DirectionTicks } from './DirectionTicks.tsx';
import './directions.css';
import { listIssues } from './listIssues.ts';
import { nameTarget } from './nameTarget.ts';

interface Props {
  readonly work: MuffeCableWork;
  /** The name of the direction's cable, unique among the cables between the same two points. */
  readonly cableName: string;
  /** The page of the list that contains the direction. */
  readonly page: number;
  readonly isAdmin: boolean;
}

const kinds = {
  KVZ: { kind: 'Kvz', label: 'kvz', Icon: Server },
  MUFFE: { kind: 'Muffe', label: 'network.muffe', Icon: CircleDot },
  POP: { kind: 'Pop', label: 'reziz.object.POP', Icon: Building2 },
} as const satisfies Record<EndpointType, object>;
type Kind = (typeof kinds)[EndpointType];

/** One direction of a closure. Memoized, since a refetch returns the same record if nothing in it has changed. */
export const DirectionCard = memo(function DirectionCard({ work, cableName, page, isAdmin }: Props) {
  const { projectId, muffeId, target, physicalCable } = work;
  const { t, locale } = useTexts();
  const comment = useNavigateToComments('Muffe', { projectId, id: muffeId });
  const office = useGuardedPart();
  const [isOfficeOpen, setIsOfficeOpen] = useState(false);
  const known: Kind | undefined = kinds[target.type];
  const targetText = nameTarget(target);
  const label = `${cableName} · ${targetText}`;
  const issues = listIssues(work.issues);

  return (
    <li ref={focusParentOnUnmount}>
      <div className="head">
        <div className="grow">
          <h3>
            <Link to={objectRoute(projectId, { kind: known?.kind, id: target.id })}>
              {known && <known.Icon size={18} aria-label={t(known.label)} />} {targetText}
            </Link>
          </h3>
          <p className="soft">
            {physicalCable ? (
              <CableLabel
                cable={physicalCable}
                objectId={muffeId}
                name={cableName}
                withoutTarget
                withReadings
              />
            ) : (
              `${t('network.lineIdentifier')}: ${cableName}`
            )}
          </p>
        </div>
        {isAdmin && (
          <button
            type="button"
            className="icon"
            title={t('ui339.more')}
            aria-label={`${t('ui339.more')}: ${label}`}
            aria-expanded={isOfficeOpen}
            onClick={() => office.askBefore(() => setIsOfficeOpen(!isOfficeOpen))}
          >
            <Ellipsis size={24} aria-hidden />
          </button>
        )}
      </div>
      <DirectionTicks label={label} work={work} page={page} />
      <p className="known soft">
        <span className="of">{t('cableLength')}: </span>
        <b>{formatReading(work.cableLength, locale) || t('notSpecified')}</b>
      </p>
      <div className="tools">
        <Link
          to={`/projects/${projectId}/cables/${work.connectionId}`}
          className="button icon"
          title={t('reziz.physicalCable')}
          aria-label={`${t('reziz.physicalCable')}: ${cableName}`}
        >
          <Cable size={24} aria-hidden />
        </Link>
        <PhotoQuickAdd
          projectId={projectId}
          objectId={muffeId}
          kind="Muffe"
          scope={{ type: 'MUFFE_DIRECTION', workId: work.id }}
          label={label}
          onComment={() => comment({ value: `work:${work.id}`, label })}
        />
      </div>
      <DirectionData work={work} />
      {issues.length > 0 && (
        <ul className="issues">
          {issues.map((issue) => (
            <li key={issue}>{issue}</li>
          ))}
        </ul>
      )}
      {isOfficeOpen && (
        <DirtyFlagContext value={office.report}>
          <DirectionOffice work={work} page={page} askBefore={office.askBefore} />
        </DirtyFlagContext>
      )}
    </li>
  );
});

/** Further data that the office has recorded about a direction. Renders nothing if there is none. */
function DirectionData({ work }: Pick<Props, 'work'>) {
  const { t } = useTexts();
  const { physicalCable, legacyCableLength, mikrorohrverband, bd, technicalNotes } = work;
  const legacyLength = physicalCable && formatMetres(legacyCableLength);
  const lines = [
    legacyLength && `${t('reziz.legacyLength')}: ${legacyLength}`,
    mikrorohrverband && `${t('network.mikrorohrverband')}: ${mikrorohrverband}`,
    bd && `${t('network.bd')}: ${bd}`,
    technicalNotes,
  ].filter((line) => typeof line === 'string' && line !== '');
  if (lines.length === 0) return null;
  return (
    <div className="data soft">
      {lines.map((line) => (
        <p key={line}>{line}</p>
      ))}
    </div>
  );
}
