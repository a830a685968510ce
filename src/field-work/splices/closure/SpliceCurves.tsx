import { memo } from 'react';
import type { CableGroup, SpliceRow } from './MuffeSpliceModel.ts';
import { type CurveLine, spliceCurvePath } from './spliceCurvePath.ts';
import { sourceTubeColor, strokeOf, targetTubeColor } from './spliceWords.ts';
import type { Curves } from './useCurves.ts';

interface Props {
  readonly groups: readonly CableGroup[];
  readonly curves: Curves;
  readonly focusedId: string | undefined;
}

/**
 * The lines between the two columns, in the colours of their source tubes. The dots at both ends have the colour of
 * their own tube, and are filled once the splice is done. Hidden from screen readers, since the tubes' buttons do
 * the same as a click on a line.
 */
export function SpliceCurves({ groups, curves, focusedId }: Props) {
  const { left, width, height, lines } = curves;
  return (
    <svg
      className="curves"
      style={{ left }}
      width={width}
      height={height}
      viewBox={`${left} 0 ${width} ${height}`}
      aria-hidden
    >
      {groups.map(({ cable, assignments }) => (
        <CableCurves key={cable.id} rows={assignments} lines={lines} focusedId={focusedId} />
      ))}
    </svg>
  );
}

interface CableProps extends Pick<Curves, 'lines'> {
  readonly rows: readonly SpliceRow[];
  readonly focusedId: string | undefined;
}

const CableCurves = memo(function CableCurves({ rows, lines, focusedId }: CableProps) {
  return rows.map((row) => {
    const line = lines.get(row.id);
    return line && <Curve key={row.id} row={row} line={line} isFocused={row.id === focusedId} />;
  });
});

interface CurveProps {
  readonly row: SpliceRow;
  readonly line: CurveLine;
  readonly isFocused: boolean;
}

const Curve = memo(function Curve({ row, line, isFocused }: CurveProps) {
  const path = spliceCurvePath(line);
  const isDone = row.state === 'COMPLETED';
  const width = isFocused ? 4.5 : isDone ? 2.8 : 2.2;
  return (
    <g
      data-row={row.id}
      className={isFocused ? 'focused' : undefined}
      style={{ color: strokeOf(sourceTubeColor(row)) }}
    >
      <path d={path} strokeWidth={16} />
      <path d={path} strokeWidth={width} />
      <circle className={isDone ? 'done' : undefined} cx={line.x1} cy={line.y1} r={5.5} />
      <circle
        className={isDone ? 'done' : undefined}
        style={{ color: strokeOf(targetTubeColor(row)) }}
        cx={line.x2}
        cy={line.y2}
        r={5.5}
      />
    </g>
  );
});
