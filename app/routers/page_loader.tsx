// Around everything that is fetched when it is first shown: a sign while it is on its way, and another try
// when it doesn't come. What lies outside goes on.
import { Component, type ReactNode, Suspense } from 'react';
import { network } from '../platform/network';
import { LoadingDots } from './loading_dots';
import { forgetFailedPages } from './lazy_page';

interface Props {
  /** Offers a way back; parts of a page have none of their own. */
  close?: () => void;
  fallback?: ReactNode;
  children: ReactNode;
}

export class PageLoader extends Component<Props, { hasFailed: boolean }> {
  override state = { hasFailed: false };

  static getDerivedStateFromError() {
    return { hasFailed: true };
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
    this.setState({ hasFailed: false });
  };

  override render() {
    const { close, fallback = <LoadingDots />, children } = this.props;
    if (!this.state.hasFailed) return <Suspense fallback={fallback}>{children}</Suspense>;
    return (
      <div className="pointer-events-auto flex h-full min-h-200 flex-col items-center justify-center gap-20 bg-white night:bg-midnight">
        <p className="text-14 text-slate night:text-mist">页面打开失败，请检查网络</p>
        <div className="flex gap-12">
          {close && (
            <button className="pressable h-36 w-96 rounded-4 bg-line text-14 text-ink" onClick={close}>
              返回
            </button>
          )}
          <button className="pressable h-36 w-96 rounded-4 bg-gold text-14 text-white" onClick={this.retry}>
            重试
          </button>
        </div>
      </div>
    );
  }
}
