// A page that can't be shown says so, and offers another try; the rest of the app goes on.
import { Component, type ReactNode } from 'react';
import { forgetFailedPages } from './lazy_page';

interface Props {
  close: () => void;
  children: ReactNode;
}

export class PageFault extends Component<Props, { hasFailed: boolean }> {
  override state = { hasFailed: false };

  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  private retry = () => {
    forgetFailedPages();
    this.setState({ hasFailed: false });
  };

  override render() {
    if (!this.state.hasFailed) return this.props.children;
    return (
      <div className="pointer-events-auto flex h-full min-h-200 flex-col items-center justify-center gap-20 bg-white">
        <p className="text-14 text-slate">页面打开失败，请检查网络</p>
        <div className="flex gap-12">
          <button
            className="pressable h-36 w-96 rounded-4 bg-line text-14 text-ink"
            onClick={this.props.close}
          >
            返回
          </button>
          <button className="pressable h-36 w-96 rounded-4 bg-gold text-14 text-white" onClick={this.retry}>
            重试
          </button>
        </div>
      </div>
    );
  }
}
