/*
 * Shows, in a collapsible section, which tubes of a cabinet's cables are working, in reserve or
 * ambiguous. The layout comes from the server's trace if there is one, and is otherwise built from
 * the stored package and the queued operations. It is then combined with the project's cables for
 * naming and passed down: the panel renders the totals and one row per cable, and each row renders
 * its groups of tubes. The components below the panel only display what they get, so the choice
 * between server and device is made in one place.
 */
import { useMemo, useState } from 'react';
import type { BundleLayout, BundleLayoutCable } from '../../core/contracts/routeTrace.ts';
import { cableColorStyle } from '../../core/display/cableColors.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { nameTube } from '../../core/display/nameTube.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { ColorDot } from '../../core/ui/ColorDot.tsx';
import { LoadingIndicator } from '../../core/ui/LoadingIndicator.tsx';
import { useAfterPaint } from '../../core/ui/useAfterPaint.ts';
import { useProjectCables } from '../../editing/cables/useProjectCables.ts';
import type { QueuedOperation, StoredPackage } from '../../offline/offlineTypes.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { buildBundleLayout, lacksFarEnd } from './buildBundleLayout.ts';
import { nameLaidOutCables } from './nameTracedCables.ts';
import { RouteBadge } from './RouteBadge.tsx';
import { TraceWarnings } from './TraceWarnings.tsx';
import { useServerTrace } from './useServerTrace.ts';
import './trace.css';

interface Props {
  readonly projectId: string;
  readonly kvzId: string;
  /** Number and address of the cabinet, shown until they have been loaded. */
  readonly kvzNumber?: string | undefined;
  readonly kvzAddress?: string | null | undefined;
  readonly pkg?: StoredPackage | null;
  readonly operations?: readonly QueuedOperation[];
  readonly defaultOpen?: boolean;
}

/**
 * One shared array, because an inline default would be a new array at each render and so a changed
 * input for the hooks that receive the operations.
 */
const NO_OPERATIONS: readonly QueuedOperation[] = [];

/** Shows how the tubes of a cabinet's cables are used. */
export function BundleLayoutPanel(props: Props) {
  const { projectId, kvzId, pkg = null, operations = NO_OPERATIONS, defaultOpen = true } = props;
  const { t } = useTexts();
  // Follows the section's toggle and decides whether device data is evaluated. `defaultOpen` only
  // sets the start value, so a later change of the prop doesn't alter this state.
  const [isOpen, setIsOpen] = useState(defaultOpen);
  // The device's layout is derived from this value and `queue`, not from the props directly, so
  // the check for missing ends and the building of the layout work on the same package.
  const stored = useAfterPaint(pkg);
  const queue = useAfterPaint(operations);
  const { query, isAsked } = useServerTrace({ projectId, kind: 'Kvz', objectId: kvzId }, queue, isOpen);
  const fromServer = query.data?.trace.bdLayout;
  // Building the layout on the device is skipped while the section is closed and as soon as the
  // server's layout is there.
  const isDeviceNeeded = isOpen && !fromServer;
  // Checked before building: if the package lacks a far end, no layout is built from it, and the
  // panel shows a warning instead of incomplete figures.
  const isPartial = useMemo(
    () => isDeviceNeeded && lacksFarEnd(stored, kvzId),
    [isDeviceNeeded, stored, kvzId],
  );
  const fromDevice = useMemo(
    () => (isDeviceNeeded && !isPartial ? buildBundleLayout(stored, kvzId, queue) : null),
    [isDeviceNeeded, isPartial, stored, kvzId, queue],
  );
  // The server's layout replaces the device's once it arrives. Until then the device's layout is
  // shown without a loading indicator, since the indicator, the warning and the error only appear
  // when there is no layout at all.
  const layout = fromServer ?? fromDevice;
  const cables = useProjectCables(projectId, isOpen && Boolean(layout));

  // While there is no layout, the heading uses the props, so it can name the cabinet even when the
  // section is closed.
  const number = layout?.kvzNumber ?? props.kvzNumber ?? 'KVz';
  const address = layout?.kvzAddress ?? props.kvzAddress;
  return (
    <CollapsibleSection
      open={defaultOpen}
      onToggle={setIsOpen}
      className="bundle-layout"
      title={
        <span>
          {t('bdLayout.title')}
          <small>{[cleanLabel(number, 'KVz'), cleanLabel(address, '')].filter(Boolean).join(' · ')}</small>
        </span>
      }
    >
      {layout ? (
        <LayoutContent layout={nameLaidOutCables(layout, cables)} />
      ) : isAsked && query.isPending ? (
        <LoadingIndicator />
      ) : isPartial ? (
        <TraceWarnings codes={['PARTIAL_OFFLINE']} />
      ) : (
        query.isError && <p role="alert">{t('bdLayout.loadFailed')}</p>
      )}
    </CollapsibleSection>
  );
}

/**
 * The totals are taken from the layout and not added up from the cables, so the summary also
 * appears when the list of cables is empty.
 */
function LayoutContent({ layout: { kvzId, cables, totals } }: { readonly layout: BundleLayout }) {
  const { t } = useTexts();
  const { workingCount: working, reserveCount: reserve, totalCount: total } = totals;
  return (
    <>
      <p className="trace-summary">
        <b>{t('bdLayout.totalSummary', { working, reserve, total })}</b>
        {totals.needsProjectCheck && <CheckBadge />}
      </p>
      {cables.length === 0 && <p className="soft">{t('bdLayout.noCables')}</p>}
      <ul className="rows">
        {cables.map((cable) => (
          <CableRow key={cable.cableId} cable={cable} kvzId={kvzId} />
        ))}
      </ul>
    </>
  );
}

interface CableRowProps {
  readonly cable: BundleLayoutCable;
  /** The cabinet at which the cable ends. */
  readonly kvzId: string;
}

function CableRow({ cable, kvzId }: CableRowProps) {
  const { t } = useTexts();
  const { cableLabel, rezizCount, totalCount, workingBds, reserveBds, ambiguousBds } = cable;
  // Undefined for a colour that can't be resolved. The row then has neither a dot nor a colour
  // name.
  const color = cableColorStyle(cable.cableColor)?.code;
  // Entries that don't apply are falsy and are filtered out before joining. A count of 0 is still
  // shown, as "0F", because only null counts as unknown.
  const facts = [
    color && t(`reziz.colors.${color}`),
    rezizCount !== null && `${rezizCount}F`,
    t('bdLayout.totalCount', { count: totalCount }),
  ];
  return (
    <li className="layout-cable">
      <p className="trace-summary">
        {color && <ColorDot color={color} />}
        <b>{cableLabel}</b>
        <span className="soft">{facts.filter(Boolean).join(' · ')}</span>
        {cable.needsProjectCheck && <CheckBadge />}
      </p>
      <dl>
        <Bundles
          label={t('bdLayout.workingLabel', { count: cable.workingCount })}
          bundles={workingBds}
          kvzId={kvzId}
        />
        <Bundles
          label={t('bdLayout.reserveLabel', { count: cable.reserveCount })}
          bundles={reserveBds}
          kvzId={kvzId}
        />
        {ambiguousBds.length > 0 && (
          <Bundles
            label={t('bdLayout.ambiguousLabel', { count: ambiguousBds.length })}
            bundles={ambiguousBds}
            kvzId={kvzId}
          />
        )}
      </dl>
    </li>
  );
}

interface BundlesProps {
  readonly label: string;
  /**
   * The common shape of the three lists of a cable, so that one component can render them all. A
   * missing reference and null mean the same.
   */
  readonly bundles: readonly { readonly number: number; readonly referenceEvsNumber?: number | null }[];
  readonly kvzId: string;
}

/**
 * An empty list gives a dash, so the working and reserve groups stay visible without tubes. The
 * row leaves out the ambiguous group itself if it is empty. The tube number is the key, so it must
 * be unique within a list.
 */
function Bundles({ label, bundles, kvzId }: BundlesProps) {
  const { t } = useTexts();
  return (
    <div>
      <dt>{label}</dt>
      {bundles.map(({ number, referenceEvsNumber = null }) => (
        <dd key={number} className="badge">
          {nameTube(number, { kvzId })}
          {referenceEvsNumber !== null && ` · ${t('bdLayout.infoEvsRef', { evs: referenceEvsNumber })}`}
        </dd>
      ))}
      {bundles.length === 0 && <dd>—</dd>}
    </div>
  );
}

function CheckBadge() {
  const { t } = useTexts();
  // The status is borrowed for its looks: it gives the badge the warning triangle and the
  // "pending" class.
  return <RouteBadge status="CONFLICT" label={t('bdLayout.needsProjectCheck')} />;
}
