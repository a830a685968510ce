import { type MouseEvent, memo, type ReactNode, useRef, useState } from 'react';
import { ColorDot } from '../../../core/ui/ColorDot.tsx';
import { ColoredName } from '../../../core/ui/ColoredName.tsx';
import { useTexts } from '../../../translations/useTexts.ts';
import { CountDone, DestinationHeading } from './DestinationHeading.tsx';
import { DiagramToolbar } from './DiagramToolbar.tsx';
import type {
  CableGroup,
  DestinationCard,
  MuffeSpliceModel,
  SourceGroup,
  SpliceRow,
} from './MuffeSpliceModel.ts';
import { SpliceCurves } from './SpliceCurves.tsx';
import { ShortName, type SpliceControls } from './SpliceParts.tsx';
import { SourceRow, TargetRow } from './TubeRow.tsx';
import { useCurves } from './useCurves.ts';
import type { ShownRows } from './useShownRows.ts';

interface Props extends SpliceControls {
  readonly model: MuffeSpliceModel;
  readonly shown: ShownRows;
  readonly focusedId: string | undefined;
  readonly onFocus: (rowId: string | undefined) => void;
}

/** The diagram's minimum width at a zoom of 100 %, in pixels. On a phone, the diagram scrolls sideways. */
const STAGE_WIDTH = 700;

/**
 * The open closure as a diagram: incoming tubes on the left, their destinations on the right, and a line for each
 * splice.
 */
export function MuffeSpliceDiagram({ model, shown, focusedId, onFocus, ...controls }: Props) {
  const { t } = useTexts();
  const [zoom, setZoom] = useState(1);
  const stage = useRef<HTMLDivElement>(null);
  const rows = model.allAssignments.filter(shown.isShown);
  const curves = useCurves(stage, [zoom, focusedId, ...rows.flatMap(listPlacing)].join());
  const drawing = { shown, focusedId, ...controls };
  const unmapped = model.unmappedAssignments.filter(shown.isShown);

  /**
   * Highlights the splice whose tube or line was clicked. A click on the highlighted splice, or beside all splices,
   * removes the highlight.
   */
  function pick({ target }: MouseEvent) {
    if (!(target instanceof Element) || target.closest('.splice-action, .checklist-photo-actions, a')) return;
    const rowId = target.closest<HTMLElement | SVGElement>('[data-row]')?.dataset.row;
    onFocus(rowId === focusedId ? undefined : rowId);
  }

  return (
    <div className="splice-diagram">
      <DiagramToolbar
        zoom={zoom}
        onZoom={setZoom}
        focused={rows.find(({ id }) => id === focusedId)}
        onClear={() => onFocus(undefined)}
      />
      {rows.length === 0 ? (
        <p className="panel soft">{t('muffePlan.noMatchingFilter')}</p>
      ) : (
        <div className="viewport">
          {/* biome-ignore lint/a11y: every tube is a button, whose click bubbles up to this element. */}
          <div
            ref={stage}
            className={focusedId ? 'stage has-focus' : 'stage'}
            style={{ minWidth: Math.round(STAGE_WIDTH * zoom) }}
            onClick={pick}
          >
            <div className="column">
              <h2>{t('muffeSplice.incomingColumn')}</h2>
              {[...model.incoming, ...model.unknownCables].map((group) => (
                <IncomingCard key={group.cable.id} group={group} {...drawing} />
              ))}
            </div>
            <div className="column outgoing">
              <h2>{t('muffeSplice.outgoingColumn')}</h2>
              {model.destinationCards.map((card) => (
                <OutgoingCard key={card.id} card={card} {...drawing} />
              ))}
              {unmapped.length > 0 && (
                <section className={cardLook(unmapped, focusedId)}>
                  <div className="heading destination">
                    <h3>{t('muffePlan.outgoingHeading')}</h3>
                    <CountDone rows={unmapped} />
                  </div>
                  <TargetRows rows={unmapped} {...drawing} />
                </section>
              )}
            </div>
            <SpliceCurves groups={model.incoming} curves={curves} focusedId={focusedId} />
          </div>
        </div>
      )}
    </div>
  );
}

/**
 * Returns everything about a splice that can move tubes. The diagram may keep its size when they move, for example
 * if one splice is blocked while another is released.
 */
function listPlacing(row: SpliceRow) {
  const { id, sourceCableLabel, sourceTubeNumber, targetCableId, targetTubeNumber, blockedReason } = row;
  return [id, sourceCableLabel, sourceTubeNumber, targetCableId, targetTubeNumber, blockedReason];
}

interface DrawingProps extends SpliceControls {
  readonly shown: ShownRows;
  readonly focusedId: string | undefined;
}

function cardLook(rows: readonly SpliceRow[], focusedId: string | undefined): string {
  return rows.some(({ id }) => id === focusedId) ? 'diagram-card picked' : 'diagram-card';
}

const IncomingCard = memo(function IncomingCard(props: DrawingProps & { readonly group: CableGroup }) {
  const { group, shown, focusedId } = props;
  const { t } = useTexts();
  const { cable } = group;
  const rows = group.assignments.filter(shown.isShown);
  const about = [cable.peerLabel, cable.color && t(`reziz.colors.${cable.color.code}`)];
  return (
    <section id={`muffe-incoming-${cable.id}`} className={cardLook(rows, focusedId)}>
      <div className="heading destination">
        <h3>
          <ColoredName mark={<ColorDot color={cable.color?.code} />}>
            <ShortName text={cable.label} />
          </ColoredName>
        </h3>
        {cable.rezizCount !== undefined && <small>{cable.rezizCount}F</small>}
      </div>
      {cable.peerLabel && <p className="soft">{about.filter(Boolean).join(' · ')}</p>}
      {rows.length === 0 ? (
        <p className="soft">{t('muffePlan.noMatchingFilter')}</p>
      ) : (
        <DiagramRows rows={rows}>
          {rows.map((row) => (
            <SourceRow key={row.id} row={row} isFocused={row.id === focusedId} />
          ))}
        </DiagramRows>
      )}
    </section>
  );
});

const OutgoingCard = memo(function OutgoingCard(props: DrawingProps & { readonly card: DestinationCard }) {
  const { card, ...drawing } = props;
  const { filter, isShown } = drawing.shown;
  const hasRows = (rows: readonly SpliceRow[]) => filter === 'ALL' || rows.some(isShown);
  if (!hasRows(card.assignments)) return null;
  const [only, ...others] = card.cables;
  return (
    <section
      id={`field-direction-${card.primaryCable.id}`}
      className={cardLook(card.assignments, drawing.focusedId)}
    >
      <DestinationHeading card={card} level="h3" />
      {only && others.length === 0 ? (
        <SourceGroups groups={only.sourceGroups} {...drawing} />
      ) : (
        card.cables
          .filter(({ assignments }) => hasRows(assignments))
          .map(({ cable, sourceGroups }) => (
            <div key={cable.id}>
              <h4>
                <ColoredName mark={<ColorDot color={cable.color?.code} />}>
                  <ShortName text={cable.label} />
                </ColoredName>
              </h4>
              <SourceGroups groups={sourceGroups} {...drawing} />
            </div>
          ))
      )}
    </section>
  );
});

function SourceGroups({ groups, ...drawing }: DrawingProps & { readonly groups: readonly SourceGroup[] }) {
  const shownGroups = groups.filter(({ assignments }) => assignments.some(drawing.shown.isShown));
  return shownGroups.map(({ sourceCable, sourceLabel, assignments }) => (
    <div key={sourceCable?.id ?? sourceLabel}>
      {groups.length > 1 && (
        <p className="soft">
          <ColoredName mark={<ColorDot color={sourceCable?.color?.code} />}>
            <ShortName text={sourceLabel} />
          </ColoredName>
        </p>
      )}
      <TargetRows rows={assignments.filter(drawing.shown.isShown)} {...drawing} />
    </div>
  ));
}

function TargetRows({
  rows,
  focusedId,
  shown: _,
  ...controls
}: DrawingProps & { readonly rows: readonly SpliceRow[] }) {
  return (
    <DiagramRows rows={rows} hasNotes={rows.some(({ id, state }) => state === 'BLOCKED' || id === focusedId)}>
      {rows.map((row) => (
        <TargetRow key={row.id} row={row} isFocused={row.id === focusedId} {...controls} />
      ))}
    </DiagramRows>
  );
}

declare module 'react' {
  interface CSSProperties {
    '--rows'?: number;
  }
}

interface RowsProps {
  readonly rows: readonly SpliceRow[];
  /** Whether one of the rows has a note or a link below it. */
  readonly hasNotes?: boolean;
  readonly children: ReactNode;
}

/**
 * Lists outside the viewport aren't rendered, unless they contain notes: the height of every row must be known,
 * since the positions of all lines in the diagram depend on it.
 */
function DiagramRows({ rows, hasNotes = false, children }: RowsProps) {
  return (
    <ul className={hasNotes ? undefined : 'diagram-rows'} style={{ '--rows': rows.length }}>
      {children}
    </ul>
  );
}
