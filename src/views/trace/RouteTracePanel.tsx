import { useMemo, useState } from 'react';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { LoadingIndicator } from '../../core/ui/LoadingIndicator.tsx';
import { useAfterPaint } from '../../core/ui/useAfterPaint.ts';
import { useProjectCables } from '../../editing/cables/useProjectCables.ts';
import type { QueuedOperation, StoredPackage } from '../../offline/offlineTypes.ts';
import { applyPendingOperations } from '../../offline/packages/applyPendingOperations.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { chooseTrace, lacksSplice } from './chooseTrace.ts';
import { measureTracedCables, nameTracedCables } from './nameTracedCables.ts';
import { isUnknown, RouteList } from './RouteList.tsx';
import { traceRoutesOffline } from './traceRoutesOffline.ts';
import { type TracedObject, useServerTrace } from './useServerTrace.ts';
import './trace.css';

interface Props extends TracedObject {
  /** Stored package, in which the device traces the paths until the server has answered. */
  readonly pkg?: StoredPackage | null;
  readonly operations?: readonly QueuedOperation[];
  readonly defaultOpen?: boolean;
}

const NO_OPERATIONS: readonly QueuedOperation[] = [];

/** Shows the signal paths through an object. */
export function RouteTracePanel({ defaultOpen = false, ...traced }: Props) {
  const { t } = useTexts();
  const [isOpen, setIsOpen] = useState(defaultOpen);
  return (
    <CollapsibleSection
      open={defaultOpen}
      onDemand
      onToggle={setIsOpen}
      className="route-trace"
      title={
        <span>
          {t('routeTrace.title')}
          <small>{t('routeTrace.subtitle')}</small>
        </span>
      }
    >
      <TraceContent {...traced} isOpen={isOpen} />
    </CollapsibleSection>
  );
}

/** Stays mounted while the panel is closed, to keep the filter and the opened paths. */
function TraceContent({ isOpen, pkg = null, operations = NO_OPERATIONS, ...traced }: Props & IsOpen) {
  const { t } = useTexts();
  const { projectId, kind, objectId, assignmentId } = traced;
  const stored = useAfterPaint(pkg);
  const queue = useAfterPaint(operations);
  const { query, isAsked } = useServerTrace(traced, queue, isOpen);
  const server = query.data;

  const isDeviceNeeded = isOpen && (!server || lacksSplice(server, queue));
  const device = useMemo(
    () => (isDeviceNeeded ? traceRoutesOffline(stored, kind, objectId, queue, { assignmentId }) : null),
    [isDeviceNeeded, stored, kind, objectId, queue, assignmentId],
  );
  const found = useHeldUnless(isOpen, chooseTrace(server, device, queue));
  const cables = useProjectCables(projectId, isOpen && Boolean(found));
  const measured = useMemo(() => {
    const known = stored ? applyPendingOperations(stored, queue).cables : [];
    // Online, the server's lengths are newer than the package's, except for cables measured on this device. Offline,
    // the package's count, as on all screens, but a length that it lacks may be known from the server's last answer.
    return known.filter(
      ({ local, confirmedOverlay, calculatedLength }) =>
        local || confirmedOverlay || (!isAsked && calculatedLength != null),
    );
  }, [stored, queue, isAsked]);
  const trace = useMemo(
    () => found && measureTracedCables(nameTracedCables(found, cables), measured),
    [found, cables, measured],
  );

  const isAwaited = isAsked && query.isPending;
  if (trace && !(isAwaited && isUnknown(trace))) {
    return <RouteList projectId={projectId} objectId={objectId} trace={trace} />;
  }
  if (query.isError) return <p role="alert">{t('routeTrace.loadFailed')}</p>;
  return isAsked && <LoadingIndicator />;
}

interface IsOpen {
  readonly isOpen: boolean;
}

/** Returns the value, or the previous one while `isCurrent` is false. */
function useHeldUnless<Value>(isCurrent: boolean, value: Value): Value {
  const [held, setHeld] = useState(value);
  if (!isCurrent || Object.is(held, value)) return held;
  setHeld(value);
  return value;
}
