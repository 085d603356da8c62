// Around everything that is fetched when it is first shown: a sign while it is on its way, and another try
// when it doesn't come. What lies outside goes on.
import { Component, type ReactNode, Suspense } from 'react';
import { applyUpdate } from '../platform/app_worker';
import { OutdatedApp } from '../platform/code_files';
import { network } from '../platform/network';
import { LoadingDots } from './loading_dots';
import { forgetFailedPages } from './lazy_page';

interface Props {
  /** Offers a way back; parts of a page have none of their own. */
  close?: () => void;
  fallback?: ReactNode;
  children: ReactNode;
}

interface State {
  failure: 'none' | keyof typeof TEXTS;
}

const TEXTS = {
  network: { notice: '页面打开失败，请检查网络', action: '重试' },
  outdated: { notice: '有新版本，重新启动后即可打开', action: '重新启动' },
};

export class PageLoader extends Component<Props, State> {
  override state: State = { failure: 'none' };

  static getDerivedStateFromError(fault: unknown): State {
    return { failure: fault instanceof OutdatedApp ? 'outdated' : 'network' };
  }

  private stopWaiting = () => {};

  override componentDidCatch() {
    forgetFailedPages();
    this.stopWaiting();
    this.stopWaiting = network.onReturn(this.retry);
  }

  override componentWillUnmount() {
    this.stopWaiting();
  }

  private retry = () => {
    this.stopWaiting();
    this.setState({ failure: 'none' });
  };

  override render() {
    const { failure } = this.state;
    const { close, fallback = <LoadingDots />, children } = this.props;
    if (failure === 'none') return <Suspense fallback={fallback}>{children}</Suspense>;
    return (
      <div className="pointer-events-auto flex h-full min-h-200 flex-col items-center justify-center gap-20 bg-white night:bg-midnight">
        <p className="text-14 text-slate night:text-mist">{TEXTS[failure].notice}</p>
        <div className="flex gap-12">
          {close && (
            <button className="pressable h-36 w-96 rounded-4 bg-line text-14 text-ink" onClick={close}>
              返回
            </button>
          )}
          <button
            className="pressable h-36 w-96 rounded-4 bg-gold text-14 text-white"
            // What is typed elsewhere can still be sent first, a broadcast be ended.
            onClick={failure === 'outdated' ? () => void applyUpdate() : this.retry}
          >
            {TEXTS[failure].action}
          </button>
        </div>
      </div>
    );
  }
}
