import type { ReactNode } from 'react';
import { Link } from 'react-router';
import type { RouteStep, TraceMicroduct } from '../../core/contracts/routeTrace.ts';
import { cableColorStyle } from '../../core/display/cableColors.ts';
import { describeBlockReason } from '../../core/display/describeBlockReason.ts';
import { formatMetres } from '../../core/display/formatMetres.ts';
import { objectPath } from '../../core/display/objectPath.ts';
import { ColorDot } from '../../core/ui/ColorDot.tsx';
import { ColoredName } from '../../core/ui/ColoredName.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { nameStep } from './nameStep.ts';
import { nameTracedSplice, nameTracedTube } from './nameTracedTubes.ts';
import { RouteBadge } from './RouteBadge.tsx';
import type { SpliceStep } from './traceSteps.ts';

interface Props {
  readonly projectId: string;
  readonly objectId: string;
  /** All steps of the path. */
  readonly steps: readonly RouteStep[];
  readonly step: RouteStep;
}

/** One object or cable on a signal path. */
export function RouteStepItem(props: Props) {
  const { steps, step } = props;
  const item = <KnownStep {...props} />;
  if (step.type !== 'MUFFE' || !step.house) return item;
  const house = <Step kind="HA" name={nameStep(step.house, 'HA')} />;
  const isFirst = steps[0] === step;
  return (
    <>
      {isFirst && house}
      {item}
      {!isFirst && house}
    </>
  );
}

function KnownStep({ projectId, objectId, steps, step }: Props) {
  const { t, tFirst } = useTexts();
  const missing = <RouteBadge status="" label={t('routeTrace.notLoaded')} />;
  const badge = ({ isMissing, assignmentId, state }: SpliceStep) =>
    isMissing && !assignmentId ? (
      missing
    ) : (
      <RouteBadge status={state} label={tFirst([`routeTrace.stepStates.${state}`]) ?? state} />
    );
  switch (step.type) {
    case 'KVZ': {
      const { id, isMissing, label, address, installationComplete } = step;
      return (
        <Step
          isCurrent={id === objectId}
          kind="KVz"
          name={nameStep(label, 'KVz')}
          to={objectPath(projectId, 'Kvz', id)}
          state={
            isMissing ? (
              missing
            ) : (
              <RouteBadge
                status={installationComplete ? 'COMPLETED' : 'NOT_STARTED'}
                label={t(installationComplete ? 'routeTrace.kvzDone' : 'routeTrace.kvzOpen')}
              />
            )
          }
          facts={[address]}
        />
      );
    }
    case 'CABLE':
      return <CableStep projectId={projectId} objectId={objectId} step={step} />;
    case 'MUFFE': {
      const { id, label, address, isTransit, house, blockedReason } = step;
      return (
        <Step
          isCurrent={id === objectId}
          kind={t('network.muffe')}
          name={nameStep(label, t('network.muffe'))}
          to={objectPath(projectId, 'Muffe', id)}
          marks={isTransit && <span className="badge">{t('routeTrace.transit')}</span>}
          state={!house && badge(step)}
          facts={[nameTracedSplice(steps, step), address]}
          block={tellTracedBlock(steps, blockedReason)}
        />
      );
    }
    case 'POP_EVS': {
      const { popId, popLabel, popAddress, blockedReason, evsNumber, cassette, position, rezizRange } = step;
      const place = cassette !== null && position ? ` · ${cassette}/${position}` : '';
      return (
        <Step
          isCurrent={popId === objectId}
          kind={t('pop.title')}
          name={nameStep(popLabel, t('pop.title'))}
          to={objectPath(projectId, 'Pop', popId)}
          marks={
            evsNumber !== null && (
              <span className="badge">
                EVS {evsNumber}
                {place}
              </span>
            )
          }
          state={badge(step)}
          facts={[rezizRange, popAddress]}
          block={tellTracedBlock(steps, blockedReason)}
        />
      );
    }
  }
}

type CableStepProps = Pick<Props, 'projectId' | 'objectId'> & {
  readonly step: Extract<RouteStep, { type: 'CABLE' }>;
};

function CableStep({ projectId, objectId, step }: CableStepProps) {
  const { t } = useTexts();
  const { id, label, rezizCount, calculatedLength, microductA, microductB } = step;
  const color = cableColorStyle(step.cableColor)?.code;
  const colorName = color && t(`reziz.colors.${color}`);
  return (
    <Step
      isCurrent={id === objectId}
      marker={<ColorDot color={color} title={colorName} />}
      name={{ primary: label, full: label }}
      to={`/projects/${projectId}/cables/${id}`}
      marks={<span className="badge">{nameTracedTube(step)}</span>}
      facts={[
        rezizCount !== null && `${rezizCount}F`,
        colorName,
        calculatedLength !== null && formatMetres(calculatedLength),
      ]}
    >
      {(microductA || microductB) && (
        <p className="ducts">
          {microductA && <MicroductChip side="A" duct={microductA} />}
          {microductB && <MicroductChip side="B" duct={microductB} />}
        </p>
      )}
    </Step>
  );
}

function MicroductChip({ side, duct }: { readonly side: 'A' | 'B'; readonly duct: TraceMicroduct }) {
  const { tFirst } = useTexts();
  const { bundle, number, color, identifier } = duct;
  return (
    <span className="badge">
      <ColoredName
        mark={
          <>
            {side} {cableColorStyle(color) && <ColorDot color={color} />}
          </>
        }
      >
        {bundle}/{number} · {tFirst([`reziz.colors.${color}`]) ?? color}
        {identifier && ` · ${identifier}`}
      </ColoredName>
    </span>
  );
}

/**
 * Describes why a splice is blocked. If it waits for a cabinet, that is the one at which the path begins or ends.
 */
function tellTracedBlock(steps: readonly RouteStep[], code: string | null | undefined): string | null {
  if (!code) return null;
  const kvz = steps.find((step) => step.type === 'KVZ');
  return describeBlockReason(code, kvz && nameStep(kvz.label, 'KVz').primary) ?? code;
}

interface StepProps {
  readonly isCurrent?: boolean;
  /** Shown on the line that connects the steps. */
  readonly marker?: ReactNode;
  readonly kind?: string;
  readonly name: { readonly primary: string; readonly full: string };
  readonly to?: string;
  readonly marks?: ReactNode;
  readonly state?: ReactNode;
  readonly facts?: readonly (string | false | null | undefined)[];
  /** Why the splice can't be made yet. */
  readonly block?: string | null;
  readonly children?: ReactNode;
}

function Step({ isCurrent, marker, kind, name, to, marks, state, facts = [], block, children }: StepProps) {
  const { t } = useTexts();
  const known = facts.filter(Boolean);
  return (
    <li className={kind ? 'node' : 'cable'} aria-current={isCurrent ? 'location' : undefined}>
      <span className="marker">{marker}</span>
      <div className="step-line">
        {kind && <small>{kind}</small>}
        {to ? (
          <Link to={to} title={name.full}>
            {name.primary}
          </Link>
        ) : (
          <b>{name.primary}</b>
        )}
        {marks}
        {isCurrent && <span className="badge here">{t('routeTrace.currentObject')}</span>}
        {state}
      </div>
      {known.length > 0 && <p className="soft">{known.join(' · ')}</p>}
      {children}
      {block && <p className="step-block">{block}</p>}
    </li>
  );
}
