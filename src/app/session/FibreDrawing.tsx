import { CablePalette } from '../../core/display/cableColors.ts';

const width = 420;
const height = 260;

/** Draws the twelve fibres of a tube, fanned out for splicing. */
export function FibreDrawing() {
  return (
    <svg viewBox={`0 0 ${width} ${height}`} className="fibre-drawing" aria-hidden="true">
      {Object.entries(CablePalette).map(([code, { hex, border }], index) => {
        const start = height / 2 + (index - 5.5) * 3;
        const end = 10 + index * ((height - 20) / 11);
        const path = `M0 ${start} H110 C220 ${start} 220 ${end} 340 ${end} H400`;
        return (
          <g key={code} fill="none" strokeLinecap="round">
            <path d={path} stroke={border} strokeWidth="5" />
            <path d={path} stroke={hex} strokeWidth="3" />
            <circle cx="408" cy={end} r="4" fill={hex} stroke={border} />
          </g>
        );
      })}
      <rect x="-20" y={height / 2 - 24} width="120" height="48" rx="12" className="sheath" />
    </svg>
  );
}
