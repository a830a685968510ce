import type { GpsFix, PhotoCaption } from '../core/contracts/photos.ts';
import { formatPosition } from './formatPosition.ts';

export interface CaptionContent {
  readonly caption: PhotoCaption;
  /** Name of the object. */
  readonly label: string;
  readonly capturedAt: string;
  readonly gps: GpsFix | null;
  readonly language: string;
  readonly unavailableLabel: string;
  readonly approximateLabel: string;
}

const LONGEST_LINE = 90;
const APPROXIMATE_FROM_METRES = 100;

/**
 * Returns the lines of text that the company wants below a photo, or an empty list if the caption is switched off.
 */
export function captionLines(content: CaptionContent): string[] {
  const { caption, label, gps } = content;
  if (!caption.enabled) return [];
  return [
    caption.company,
    caption.object ? label : '',
    describeMoment(content),
    caption.coordinates ? describePlace(content) : '',
    caption.accuracy && gps ? describeAccuracy(gps.accuracy, content.approximateLabel) : '',
  ]
    .filter((line) => line !== '')
    .map((line) => (line.length > LONGEST_LINE ? `${line.slice(0, LONGEST_LINE - 3)}…` : line));
}

function describeMoment({ caption, capturedAt, language }: CaptionContent): string {
  const locale = language === 'ru' ? 'ru-RU' : 'de-DE';
  const moment = new Date(capturedAt);
  const parts = [
    caption.date ? moment.toLocaleDateString(locale) : '',
    caption.time ? moment.toLocaleTimeString(locale) : '',
  ];
  return parts.filter((part) => part !== '').join(' · ');
}

function describePlace({ gps, unavailableLabel }: CaptionContent): string {
  return gps ? formatPosition(gps) : unavailableLabel;
}

function describeAccuracy(accuracy: number, approximateLabel: string): string {
  const distance = `GPS ±${Math.round(accuracy)} m`;
  return accuracy > APPROXIMATE_FROM_METRES ? `${approximateLabel} · ${distance}` : distance;
}
