import { useTexts } from '../../../translations/useTexts.ts';
import { CountDone, DestinationHeading } from './DestinationHeading.tsx';
import type { MuffeSpliceModel, SpliceRow } from './MuffeSpliceModel.ts';
import { SpliceCard } from './SpliceCard.tsx';
import type { SpliceControls } from './SpliceParts.tsx';
import type { ShownRows } from './useShownRows.ts';

interface Props extends SpliceControls {
  readonly model: MuffeSpliceModel;
  readonly shown: ShownRows;
}

/** The splices as a list of cards, grouped by destination. */
export function MuffeSpliceCards({ model, shown, ...controls }: Props) {
  const { t } = useTexts();
  const cards = model.destinationCards.filter(({ assignments }) => assignments.some(shown.isShown));
  const unmapped = model.unmappedAssignments.filter(shown.isShown);
  if (cards.length === 0 && unmapped.length === 0) {
    return <p className="panel soft">{t('muffePlan.noMatchingFilter')}</p>;
  }
  return (
    <>
      {cards.map((card) => (
        <section key={card.id} className="panel splice-group">
          <DestinationHeading card={card} level="h2" />
          <SpliceLines
            rows={card.assignments.filter(shown.isShown)}
            shown={shown}
            nameDestination={() => card.title}
            {...controls}
          />
        </section>
      ))}
      {unmapped.length > 0 && (
        <section className="panel splice-group">
          <div className="heading destination">
            <h2>{t('muffePlan.outgoingHeading')}</h2>
            <CountDone rows={unmapped} />
          </div>
          <SpliceLines
            rows={unmapped}
            shown={shown}
            nameDestination={(row) => row.targetPeerLabel || row.targetCableLabel}
            {...controls}
          />
        </section>
      )}
    </>
  );
}

interface LinesProps extends SpliceControls {
  readonly rows: readonly SpliceRow[];
  readonly shown: ShownRows;
  readonly nameDestination: (row: SpliceRow) => string;
}

function SpliceLines({ rows, shown, nameDestination, ...controls }: LinesProps) {
  const { t } = useTexts();
  const draw = (lines: readonly SpliceRow[]) =>
    lines.length > 0 && (
      <ul className="splice-lines">
        {lines.map((row) => (
          <SpliceCard key={row.id} row={row} destination={nameDestination(row)} {...controls} />
        ))}
      </ul>
    );
  const folded = rows.filter(shown.isFolded);
  return (
    <>
      {draw(rows.filter((row) => !shown.isFolded(row)))}
      {folded.length > 0 && (
        <details className="fold">
          <summary>
            {t('muffeSplice.splicedDone')} · {folded.length}
          </summary>
          {draw(folded)}
        </details>
      )}
    </>
  );
}
