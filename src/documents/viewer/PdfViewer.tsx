import { ComingScreen } from '../../core/ui/ComingScreen.tsx';
import type { PageRegion, PlacedRectangle } from './PageRegion.ts';

interface Props {
  readonly projectId: string;
  readonly documentId: string;
  readonly pageCount: number;
  /** Whether an area can be selected. */
  readonly admin: boolean;
  readonly regions: readonly PageRegion[];
  /** Marked among them. Each new object turns the viewer to its page and centres it once. */
  readonly focusedRegion: PageRegion | null;
  /** In place of the page that was open last. */
  readonly initialPage?: number | undefined;
  /** Another number begins a selection, 0 ends it. */
  readonly selectRequest?: number;
  /** Tells every page that is turned to, the first one too. */
  readonly onPage?: (page: number) => void;
  readonly onSelect?: (rectangle: PlacedRectangle) => void;
  readonly onRegion?: (region: PageRegion) => void;
}

/** One page of a document at a time. */
export function PdfViewer(_: Props) {
  return <ComingScreen />;
}
