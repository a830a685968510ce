import { Component, createRef, type ReactNode } from 'react';

interface Props {
  /** The data that the page shows. When it is replaced, content may appear or disappear above the user's thumb. */
  readonly basis: unknown;
  readonly children: ReactNode;
}

interface Place {
  readonly element: Element;
  readonly top: number;
}

const CONTROLS = 'a, button, label, summary, input, textarea';
/** Where the thumb is probably, as fractions of the screen's height, most likely first. */
const PROBED_AT = [0.6, 0.7, 0.5, 0.8, 0.4, 0.3];

/** Keeps the controls under the user's thumb in position when the page's data is refreshed. */
export class SteadyView extends Component<Props> {
  readonly #frame = createRef<HTMLDivElement>();
  #lead = 0;

  override getSnapshotBeforeUpdate({ basis }: Props): Place | null {
    if (basis === this.props.basis) return null;
    const element = PROBED_AT.map((height) =>
      document.elementFromPoint(window.innerWidth / 4, window.innerHeight * height)?.closest(CONTROLS),
    ).find((control) => control && this.#frame.current?.contains(control));
    return element ? { element, top: element.getBoundingClientRect().top } : null;
  }

  override componentDidUpdate(_former: Props, _state: unknown, place: Place | null): void {
    const frame = this.#frame.current;
    if (!frame || !place?.element.isConnected) return;
    const moved = () => place.element.getBoundingClientRect().top - place.top;
    window.scrollBy({ top: moved(), behavior: 'instant' });
    // At the top of the page, scrolling can't make up for content that has disappeared. Padding replaces it.
    this.#lead = Math.max(0, this.#lead - moved());
    frame.style.paddingTop = `${this.#lead}px`;
  }

  override render() {
    return (
      <div ref={this.#frame} className="steady-view">
        {this.props.children}
      </div>
    );
  }
}
